using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Wins;

/// <summary>How a win is shown. A greater win is shown for longer, louder and on more of the screen.</summary>
public sealed record WinStyle
{
    public static readonly WinStyle
        Small = new(),

        // For a small win with the reward of a line, such as carrots or a mini-game.
        Special = new() { Grace = 1, Joy = symbol => symbol.Cheer(), Dims = true, Length = 3 },

        Fine = Special with { Sound = "win_medium", Joy = symbol => symbol.CheerWithStars(), CoinsEach = 3, Counting = .75f, Pause = 1.3f },
        Great = Fine with { Sound = "win_big", Line = LineLooks.Glowing, Counting = 1.6f, Pause = 2.8f, Title = "Slot.GreatWin" },
        Greatest = Great with { Sound = "Jackpot", Hush = .95f, Pause = 4, Title = "Slot.Jackpot", Ribbon = "bigwin" };

    /// <summary>Name of the sound. If null, it depends on the symbols that have won.</summary>
    public string? Sound { get; private init; }

    /// <summary>The animation of the winning symbols.</summary>
    public Action<WinSymbolBehavior> Joy { get; private init; } = symbol => symbol.Pulse();

    /// <summary>The style of the winning paylines.</summary>
    public LineLook Line { get; private init; } = LineLooks.Solid;

    /// <summary>Whether the other symbols on the reels are darkened.</summary>
    public bool Dims { get; private init; }

    /// <summary>Seconds in which a tap does not end the display: the player may still have meant the reels, or tap out of habit.</summary>
    public float Grace { get; private init; } = .25f;

    /// <summary>Seconds of suspense, with the lights off, before the celebration starts.</summary>
    public float Hush { get; private init; }

    /// <summary>How many coins fly from each winning cell.</summary>
    public int CoinsEach { get; private init; } = 1;

    /// <summary>Seconds in which the won coins count up.</summary>
    public float Counting { get; private init; } = .45f;

    /// <summary>Seconds before the next automatic or free spin.</summary>
    public float Pause { get; private init; } = .9f;

    /// <summary>Seconds until the machine looks as usual again.</summary>
    public float Length { get; private init; } = 1.4f;

    /// <summary>Key of the text on the ribbon for the win. Null if there is no ribbon.</summary>
    public string? Title { get; private init; }

    /// <summary>The ribbon's skin.</summary>
    public string Ribbon { get; private init; } = "win";

    /// <summary>Returns the style for everything that a spin has won.</summary>
    public static WinStyle Of(WinController won, SlotMachineSettings settings)
    {
        var lines = won.linesController.Lines.Select(line => line.win?.WinEvent).Where(prize => prize is >= Symbols.Star and < Symbols.End).ToArray();
        var style = Of(won.GetWinCoins() + lines.Count(prize => prize == Symbols.Star) * settings.starCoins * won.LineBet, settings, won.LineBet);
        return style == Small && lines.Length > 0 ? Special : style;
    }

    /// <param name="bet">Carrots on each line. A higher bet needs a higher win for the same style.</param>
    public static WinStyle Of(int coins, SlotMachineSettings settings, int bet) =>
        coins >= settings.greatestWin * bet ? Greatest
        : coins >= settings.greatWin * bet ? Great
        : coins >= settings.fineWin * bet ? Fine
        : Small;
}
