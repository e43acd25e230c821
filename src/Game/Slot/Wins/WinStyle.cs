using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Wins;

/// <summary>How a win is shown: the greater, the longer, the louder and the further around.</summary>
public sealed record WinStyle
{
    public static readonly WinStyle
        Small = new(),

        // A line that brings carrots or opens a game.
        Special = new() { Grace = 1, Joy = symbol => symbol.Cheer(), Dims = true, Length = 3 },

        Fine = Special with { Sound = "win_medium", Joy = symbol => symbol.CheerWithStars(), CoinsEach = 3, Counting = .75f, Pause = 1.3f },
        Great = Fine with { Sound = "win_big", Line = LineLooks.Glowing, Counting = 1.6f, Pause = 2.8f, Title = "Slot.GreatWin" },
        Greatest = Great with { Sound = "Jackpot", Hush = .95f, Pause = 4, Title = "Slot.Jackpot", Ribbon = "bigwin" };

    /// <summary>Without one, small wins sound like what has won.</summary>
    public string? Sound { get; private init; }

    /// <summary>What its symbols do.</summary>
    public Action<WinSymbolBehavior> Joy { get; private init; } = symbol => symbol.Pulse();

    /// <summary>What its lines look like.</summary>
    public LineLook Line { get; private init; } = LineLooks.Solid;

    /// <summary>Whether all else on the reels steps back.</summary>
    public bool Dims { get; private init; }

    /// <summary>Seconds in which a tap does not end it: it was still meant for the reels, or comes by habit.</summary>
    public float Grace { get; private init; } = .25f;

    /// <summary>Seconds in which all holds its breath before it breaks out.</summary>
    public float Hush { get; private init; }

    /// <summary>How many coins leave each of its cells.</summary>
    public int CoinsEach { get; private init; } = 1;

    /// <summary>Seconds in which its coins are counted.</summary>
    public float Counting { get; private init; } = .45f;

    /// <summary>Seconds before the machine spins on by itself.</summary>
    public float Pause { get; private init; } = .9f;

    /// <summary>Seconds until the machine is calm again.</summary>
    public float Length { get; private init; } = 1.4f;

    /// <summary>What the ribbon says that comes down for it, and the ribbon's skin.</summary>
    public string? Title { get; private init; }

    /// <inheritdoc cref="Title"/>
    public string Ribbon { get; private init; } = "win";

    /// <summary>That of all that a spin has won.</summary>
    public static WinStyle Of(WinController won, SlotMachineSettings settings)
    {
        var lines = won.linesController.Lines.Select(line => line.win?.WinEvent).Where(prize => prize is >= Symbols.Star and < Symbols.End).ToArray();
        var style = Of(won.GetWinCoins() + lines.Count(prize => prize == Symbols.Star) * settings.starCoins * won.LineBet, settings, won.LineBet);
        return style == Small && lines.Length > 0 ? Special : style;
    }

    /// <param name="bet">Carrots on each line: whoever stakes more expects more.</param>
    public static WinStyle Of(int coins, SlotMachineSettings settings, int bet) =>
        coins >= settings.greatestWin * bet ? Greatest
        : coins >= settings.greatWin * bet ? Great
        : coins >= settings.fineWin * bet ? Fine
        : Small;
}
