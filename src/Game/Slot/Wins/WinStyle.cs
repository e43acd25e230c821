using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Wins;

/// <summary>How a win is shown. A greater win is shown for longer, louder and on more of the screen.</summary>
public sealed record WinStyle
{
    public static readonly WinStyle Small = new(),
        // The style for a spin that wins few coins or none, but also a line reward, such as carrots or a mini-game.
        Special =
            new()
            {
                IgnoreTapsSeconds = 1,
                SymbolAnimation = symbol => symbol.Cheer(),
                DimsReels = true,
                ShowSeconds = 3,
            },
        Fine =
            Special with
            {
                Sound = "win_medium",
                SymbolAnimation = symbol => symbol.CheerWithStars(),
                CoinsPerCell = 3,
                CountingSeconds = .75f,
                PauseSeconds = 1.3f,
            },
        Great = Fine with { Sound = "win_big", LineLook = LineLooks.Glowing, CountingSeconds = 1.6f, PauseSeconds = 2.8f, TitleKey = "Slot.GreatWin" },
        Greatest = Great with { Sound = "Jackpot", SuspenseSeconds = .95f, PauseSeconds = 4, TitleKey = "Slot.Jackpot", RibbonSkin = "bigwin" };

    /// <summary>Name of the sound for the win. If null, the sound depends on the symbols that have won.</summary>
    public string? Sound { get; private init; }

    /// <summary>The animation of the winning symbols.</summary>
    public Action<WinSymbolBehavior> SymbolAnimation { get; private init; } = symbol => symbol.Pulse();

    /// <summary>The style of the winning paylines.</summary>
    public LineLook LineLook { get; private init; } = LineLooks.Solid;

    /// <summary>Whether the other symbols on the reels are darkened.</summary>
    public bool DimsReels { get; private init; }

    /// <summary>
    /// Seconds after a win has appeared during which taps are ignored, because they were probably meant to stop the reels.
    /// </summary>
    public float IgnoreTapsSeconds { get; private init; } = .25f;

    /// <summary>Seconds of suspense, with the lights off, before the celebration starts.</summary>
    public float SuspenseSeconds { get; private init; }

    /// <summary>How many coins fly from each winning cell.</summary>
    public int CoinsPerCell { get; private init; } = 1;

    /// <summary>Seconds in which the won coins count up.</summary>
    public float CountingSeconds { get; private init; } = .45f;

    /// <summary>Seconds from the moment when the player receives the coins until the next automatic or free spin.</summary>
    public float PauseSeconds { get; private init; } = .9f;

    /// <summary>Seconds until the machine looks as usual again.</summary>
    public float ShowSeconds { get; private init; } = 1.4f;

    /// <summary>Key of the text on the ribbon for the win. Null if there is no ribbon.</summary>
    public string? TitleKey { get; private init; }

    public string RibbonSkin { get; private init; } = "win";

    /// <summary>Returns the style for everything that a spin has won.</summary>
    public static WinStyle Of(WinController won, SlotMachineSettings settings)
    {
        var lines = won.linesController.Lines.Select(line => line.win?.WinEvent ?? Symbols.End).Where(LinePrize.IsFor).ToArray();
        var style = Of(won.GetWinCoins() + lines.Count(prize => prize == Symbols.Star) * settings.starCoins * won.LineBet, settings, won.LineBet);
        return style == Small && lines.Length > 0 ? Special : style;
    }

    /// <param name="lineBet">Carrots bet on each line. A higher bet needs a higher win for the same style.</param>
    public static WinStyle Of(int coins, SlotMachineSettings settings, int lineBet) =>
        coins >= settings.greatestWin * lineBet ? Greatest
        : coins >= settings.greatWin * lineBet ? Great
        : coins >= settings.fineWin * lineBet ? Fine
        : Small;
}
