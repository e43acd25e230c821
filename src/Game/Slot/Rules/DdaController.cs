namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// Decides the result of each spin before the reels turn. If the machine plans its spins, first picks the kind of spin at
/// random, then a stop for each of the three reels, so that the middle row shows a result of this kind. Otherwise each reel
/// stops at random. The number and order of the random numbers that this class uses are part of the rules and must not change.
/// </summary>
public sealed class DdaController
{
    /// <summary>The kinds of spins. A name such as MoreTripleWins means that this one spin shows a triple.</summary>
    public enum DDAPresetTaskType
    {
        MoreNearWins,
        MoreTripleWins,
        MoreSmallWins,
        MoreSmallGolds,
        MoreSmallStar,
        NoWins,
        NoGolds,

        // The kinds from here on are never picked at random. They are for testing: set EnableDDA to false and dDAPresetTaskType to one of them.
        NoEnergy,
        TripleGolds,
        TripleStar,
        TripleEnergy,
        TripleRaid,
        TripleAttack,
        TripleDefense,
        RANDOM,
    }

    /// <summary>
    /// How many times as often wilds come while the player is lucky. With a higher factor, players would on average win more carrots than they bet.
    /// </summary>
    const float LuckyWildFactor = 1.3f;

    static readonly float[] ddaPresetTaskWeight = [10, 30, 40, 10, 10, 5, 10];

    // Each of these lists contains the weights of the symbols Gold, Bag, Star, Energy, Raid, Attack and Defense, in this order.
    static readonly float[] ddaTripleWinWeight = [60, 30, 20, 15, 12, 15, 20],
        ddaSmallWinWeight = [60, 30, 6, 0, 0, 0, 0],
        ddaSmallGoldWeight = [40, 40, 0, 0, 0, 0, 0],
        ddaNoGoldWeight = [0, 0, 10, 10, 10, 10, 10],
        ddaRandomWeight = [10, 10, 10, 10, 10, 10, 10],
        ddaNoSmallWinWeight = [0, 0, 0, 20, 20, 20, 20];

    // For each symbol, the two stops that show it in the middle row. For a symbol that is on the strip only once, both are the same.
    static readonly (int, int)[] middleStops = [(0, 5), (3, 7), (2, 2), (4, 4), (6, 6), (1, 1), (8, 8)];

    static readonly PerRun<Symbols?> forcedSymbol = new(() => null);

    readonly ReelData[] reels;
    readonly bool plansSpins;
    readonly float wildShare;

    // The stop that all reels showed in the last triple, or all but the last reel in the last near
    // win. −1 after any other spin. Makes it unlikely that the same symbol wins twice in a row.
    int lastTrippleWinSymbol = -1;

    /// <param name="plansSpins">Whether to pick the kind of each spin. If false, each reel stops at random.</param>
    /// <param name="wildShare">Share of all spins in which a wild covers the middle reel, 0 to 1.</param>
    public DdaController(ReelData[] reels, bool plansSpins = true, float wildShare = 0)
    {
        (this.reels, this.plansSpins, this.wildShare) = (reels, plansSpins, wildShare);
        randSymb = new int[reels.Length];
        if (plansSpins)
            CheckStrips();
    }

    /// <summary>For testing: the symbol that every spin shows in the middle row of all reels. Null for normal spins.</summary>
    public static Symbols? ForcedSymbol
    {
        get => forcedSymbol.Value;
        set => forcedSymbol.Value = value;
    }

    /// <summary>The result of the last spin: a stop for each reel, from left to right.</summary>
    public int[] randSymb { get; }

    /// <summary>Number of the reel, from 0, that a wild covers in the last spin. −1 if there is no wild.</summary>
    public int WildReel { get; private set; } = -1;

    /// <summary>
    /// The kind of the last spin. If <see cref="EnableDDA"/> is false, the next spin is of this kind, too, with the exceptions explained there.
    /// </summary>
    public DDAPresetTaskType dDAPresetTaskType { get; set; } = DDAPresetTaskType.MoreSmallWins;

    /// <summary>Whether the player is lucky, because a rainbow effect is running. Near wins then become triples, and wilds come more often.</summary>
    public bool IsLucky { get; set; }

    /// <summary>
    /// Whether the kind of each spin is picked at random. If false, each spin has the kind in dDAPresetTaskType. Some kinds change that value: for example, a
    /// second triple of the same symbol in a row sets it to NoWins.
    /// </summary>
    public bool EnableDDA { get; set; } = true;

    /// <summary>Decides the next spin and returns its stops.</summary>
    public int[] ManulUpdateRNGAction()
    {
        WildReel = ForcedSymbol == null && wildShare > 0 && RandFuncs.Rnd() < (IsLucky ? wildShare * LuckyWildFactor : wildShare) ? reels.Length / 2 : -1;
        if (ForcedSymbol is { } symbol)
        {
            for (int i = 0; i < reels.Length; i++)
                randSymb[i] = Enumerable.Range(0, reels[i].Length).FirstOrDefault(stop => reels[i].SymbolAt(stop, row: 1) == symbol);
            return randSymb;
        }
        if (!plansSpins)
        {
            for (int i = 0; i < reels.Length; i++)
                randSymb[i] = RandFuncs.RndRange(0, reels[i].Length);
            return randSymb;
        }
        if (EnableDDA)
            dDAPresetTaskType = (DDAPresetTaskType)RandFuncs.Sample(ddaPresetTaskWeight);
        if (IsLucky && dDAPresetTaskType == DDAPresetTaskType.MoreNearWins)
            dDAPresetTaskType = DDAPresetTaskType.MoreTripleWins;
        TavDDAUpdate();
        // The last reel of a near win may be one position beyond the end of the strip.
        for (int i = 0; i < reels.Length; i++)
            randSymb[i] = reels[i].Wrap(randSymb[i]);
        return randSymb;
    }

    // Chooses the stops for a spin of the kind in dDAPresetTaskType.
    void TavDDAUpdate()
    {
        // Always draws these three random numbers, even if this kind of spin does not need them, because how many are drawn is part of the rules.
        // It is also part of the rules that the first one comes from App.Random, which is otherwise for appearance only. This one decides about
        // coins, because a near win with two Gold or two Bag pays.
        var nearWinSymbol = (Symbols)App.Random.Range(0, (int)Symbols.End);
        int a = RandFuncs.RndRange(0, 100),
            b = RandFuncs.RndRange(0, 100);
        switch (dDAPresetTaskType)
        {
            case DDAPresetTaskType.MoreNearWins:
                NearWin(nearWinSymbol, below: b < 70);
                break;
            case DDAPresetTaskType.MoreTripleWins:
                Triple(ddaTripleWinWeight);
                break;
            case DDAPresetTaskType.MoreSmallWins:
                SmallWin(ddaSmallWinWeight, twice: b >= 70);
                break;
            case DDAPresetTaskType.MoreSmallGolds:
                SmallWin(ddaSmallGoldWeight, twice: b >= 70);
                break;
            case DDAPresetTaskType.MoreSmallStar:
                StarWin(twice: a >= 50);
                break;
            case DDAPresetTaskType.NoWins:
                NoTriple(ddaNoSmallWinWeight);
                break;
            case DDAPresetTaskType.NoGolds:
                NoTriple(ddaNoGoldWeight);
                break;
            case DDAPresetTaskType.NoEnergy:
                SwitchTo(a < 50 ? DDAPresetTaskType.MoreSmallWins : DDAPresetTaskType.NoWins);
                break;
            case DDAPresetTaskType.TripleGolds:
                Triple(ddaSmallGoldWeight);
                break;
            case DDAPresetTaskType.TripleStar:
                Triple(Symbols.Star);
                break;
            case DDAPresetTaskType.TripleEnergy:
                Triple(Symbols.Energy);
                break;
            case DDAPresetTaskType.TripleRaid:
                Triple(Symbols.Raid);
                break;
            case DDAPresetTaskType.TripleAttack:
                Triple(Symbols.Attack);
                break;
            case DDAPresetTaskType.TripleDefense:
                Triple(Symbols.Defense);
                break;
            default:
                SetStops(DrawStop(ddaRandomWeight), DrawStop(ddaRandomWeight), DrawStop(ddaRandomWeight));
                break;
        }
    }

    // Shows the same symbol on all reels except the last, which shows the symbol before or after it on the strip.
    void NearWin(Symbols symbol, bool below)
    {
        int stop = getMidSymbolID(symbol);
        if (stop == lastTrippleWinSymbol)
            stop = DrawStop(ddaRandomWeight);
        SetAllStops(stop);
        randSymb[^1] = (below ? stop - 1 : stop + 1) switch
        {
            -1 => 1,
            7 => 5,
            var beside => beside,
        };
    }

    void Triple(float[] weights)
    {
        int stop = DrawStop(weights);
        if (stop == lastTrippleWinSymbol)
            stop = DrawStop(weights);
        SetAllStops(stop);
    }

    void Triple(Symbols symbol)
    {
        int stop = getMidSymbolID(symbol);
        if (stop == lastTrippleWinSymbol)
            SwitchTo(DDAPresetTaskType.NoWins);
        else
            SetAllStops(stop);
    }

    void SmallWin(float[] weights, bool twice)
    {
        var won = DrawSymbol(weights);
        var other = DrawSymbol(ddaNoSmallWinWeight);
        int first = getMidSymbolID(won);
        var last = DrawSymbol(ddaNoSmallWinWeight);
        SetStops(first, getMidSymbolID(twice ? won : other), getMidSymbolID(last));
    }

    void StarWin(bool twice)
    {
        var other = DrawSymbol(ddaNoSmallWinWeight);
        int first = getMidSymbolID(Symbols.Star);
        var last = DrawSymbol(ddaNoSmallWinWeight);
        SetStops(first, getMidSymbolID(twice ? Symbols.Star : other), getMidSymbolID(last));
    }

    void NoTriple(float[] weights)
    {
        Symbols one = DrawSymbol(weights),
            other;
        do other = DrawSymbol(weights);
        while (other == one);
        int first = getMidSymbolID(one);
        var last = DrawSymbol(weights);
        SetStops(first, getMidSymbolID(other), getMidSymbolID(last));
    }

    void SwitchTo(DDAPresetTaskType type)
    {
        dDAPresetTaskType = type;
        TavDDAUpdate();
    }

    void SetStops(int first, int second, int third)
    {
        (randSymb[0], randSymb[1], randSymb[2]) = (first, second, third);
        lastTrippleWinSymbol = -1;
    }

    void SetAllStops(int stop)
    {
        Array.Fill(randSymb, stop);
        lastTrippleWinSymbol = stop;
    }

    static Symbols DrawSymbol(float[] weights) => (Symbols)RandFuncs.Sample(weights);

    static int DrawStop(float[] weights) => getMidSymbolID(DrawSymbol(weights));

    // Returns a stop that shows the symbol in the middle row. Draws a random number even if
    // there is only one such stop, so that the number of draws does not depend on the symbol.
    static int getMidSymbolID(Symbols symbol)
    {
        bool first = RandFuncs.RndRange(0, 100) < 50;
        var (one, other) = middleStops[(int)symbol];
        return first ? one : other;
    }

    // Logs an error if the strips do not match middleStops, because the stops are fixed in the code, but the strips come from a settings file.
    void CheckStrips()
    {
        for (int reel = 0; reel < reels.Length; reel++)
        for (int symbol = 0; symbol < middleStops.Length; symbol++)
            foreach (int stop in (ReadOnlySpan<int>)[middleStops[symbol].Item1, middleStops[symbol].Item2])
            {
                var shown = reels[reel].SymbolAt(stop, row: 1);
                if (shown != (Symbols)symbol)
                    App.Log.Error(
                        $"slot machine settings: strip {reel + 1} must have {(Symbols)symbol} at position {reels[reel].Wrap(stop + 1)} (from 0), not {shown}"
                    );
            }
    }
}
