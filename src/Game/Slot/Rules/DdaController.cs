namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// Decides each spin before the reels turn: first what kind of spin it is to be, then a stop for each of the three reels
/// that shows it in the middle row. The order of its draws is part of the rules.
/// </summary>
public sealed class DdaController
{
    public enum DDAPresetTaskType
    {
        MoreNearWins, MoreTripleWins, MoreSmallWins, MoreSmallGolds, MoreSmallStar, NoWins, NoGolds,

        // From here on never drawn: for trying things out, with EnableDDA off.
        NoEnergy, TripleGolds, TripleStar, TripleEnergy, TripleRaid, TripleAttack, TripleDefense, RANDOM,
    }

    /// <summary>How many times as many wilds come by luck. With more, a carrot would bring back more than one.</summary>
    const float LuckyWilds = 1.3f;

    static readonly float[] ddaPresetTaskWeight = [10, 30, 40, 10, 10, 5, 10];

    // Weights of gold, bag, star, energy, raid, attack and defense.
    static readonly float[]
        ddaTripleWinWeight = [60, 30, 20, 15, 12, 15, 20],
        ddaSmallWinWeight = [60, 30, 6, 0, 0, 0, 0],
        ddaSmallGoldWeight = [40, 40, 0, 0, 0, 0, 0],
        ddaNoGoldWeight = [0, 0, 10, 10, 10, 10, 10],
        ddaRandomWeight = [10, 10, 10, 10, 10, 10, 10],
        ddaNoSmallWinWeight = [0, 0, 0, 20, 20, 20, 20];

    // The two stops that show each symbol in the middle row; where there is one, it stands twice.
    static readonly (int, int)[] middleStops = [(0, 5), (3, 7), (2, 2), (4, 4), (6, 6), (1, 1), (8, 8)];

    static readonly PerRun<Symbols?> forced = new(() => null);

    readonly ReelData[] reels;
    readonly bool plans;
    readonly float wildShare;

    // The stop of the last triple or near win, so that the same one rarely comes twice in a row.
    int lastTrippleWinSymbol = -1;

    /// <param name="plans">Off, each reel stops by chance.</param>
    /// <param name="wildShare">How many of all spins bring a wild.</param>
    public DdaController(ReelData[] reels, bool plans = true, float wildShare = 0)
    {
        (this.reels, this.plans, this.wildShare) = (reels, plans, wildShare);
        randSymb = new int[reels.Length];
        if (plans) CheckStrips();
    }

    /// <summary>What every spin shows in the middle row, for trying things out.</summary>
    public static Symbols? Forced
    {
        get => forced.Value;
        set => forced.Value = value;
    }

    /// <summary>The last outcome: a stop for each reel, from the left.</summary>
    public int[] randSymb { get; }

    /// <summary>The reel that a wild covers in it, or −1.</summary>
    public int WildReel { get; private set; } = -1;

    public DDAPresetTaskType dDAPresetTaskType { get; set; } = DDAPresetTaskType.MoreSmallWins;

    /// <summary>Three alike come in place of all that would only just miss them, and wilds more often.</summary>
    public bool IsLucky { get; set; }

    /// <summary>Draws the kind of every spin. Off, all are of the kind that is set.</summary>
    public bool EnableDDA { get; set; } = true;

    /// <summary>Decides the next spin and returns its stops.</summary>
    public int[] ManulUpdateRNGAction()
    {
        WildReel = Forced == null && wildShare > 0 && RandFuncs.Rnd() < (IsLucky ? wildShare * LuckyWilds : wildShare) ? reels.Length / 2 : -1;
        if (Forced is { } symbol)
        {
            for (int i = 0; i < reels.Length; i++)
                randSymb[i] = Enumerable.Range(0, reels[i].Length).FirstOrDefault(stop => reels[i].At(stop, row: 1) == symbol);
            return randSymb;
        }
        if (!plans)
        {
            for (int i = 0; i < reels.Length; i++) randSymb[i] = RandFuncs.RndRange(0, reels[i].Length);
            return randSymb;
        }
        if (EnableDDA) dDAPresetTaskType = (DDAPresetTaskType)RandFuncs.Sample(ddaPresetTaskWeight);
        if (IsLucky && dDAPresetTaskType == DDAPresetTaskType.MoreNearWins) dDAPresetTaskType = DDAPresetTaskType.MoreTripleWins;
        TavDDAUpdate();
        // A near win beside the strip's last place lies beyond its end.
        for (int i = 0; i < reels.Length; i++) randSymb[i] = reels[i].Wrap(randSymb[i]);
        return randSymb;
    }

    void TavDDAUpdate()
    {
        var any = (Symbols)App.Random.Range(0, (int)Symbols.End);
        int a = RandFuncs.RndRange(0, 100), b = RandFuncs.RndRange(0, 100);
        switch (dDAPresetTaskType)
        {
            case DDAPresetTaskType.MoreNearWins: NearWin(any, below: b < 70); break;
            case DDAPresetTaskType.MoreTripleWins: Triple(ddaTripleWinWeight); break;
            case DDAPresetTaskType.MoreSmallWins: SmallWin(ddaSmallWinWeight, twice: b >= 70); break;
            case DDAPresetTaskType.MoreSmallGolds: SmallWin(ddaSmallGoldWeight, twice: b >= 70); break;
            case DDAPresetTaskType.MoreSmallStar: Stars(twice: a >= 50); break;
            case DDAPresetTaskType.NoWins: NoTriple(ddaNoSmallWinWeight); break;
            case DDAPresetTaskType.NoGolds: NoTriple(ddaNoGoldWeight); break;
            case DDAPresetTaskType.NoEnergy: Become(a < 50 ? DDAPresetTaskType.MoreSmallWins : DDAPresetTaskType.NoWins); break;
            case DDAPresetTaskType.TripleGolds: Triple(ddaSmallGoldWeight); break;
            case DDAPresetTaskType.TripleStar: Triple(Symbols.Star); break;
            case DDAPresetTaskType.TripleEnergy: Triple(Symbols.Energy); break;
            case DDAPresetTaskType.TripleRaid: Triple(Symbols.Raid); break;
            case DDAPresetTaskType.TripleAttack: Triple(Symbols.Attack); break;
            case DDAPresetTaskType.TripleDefense: Triple(Symbols.Defense); break;
            default: Show(Draw(ddaRandomWeight), Draw(ddaRandomWeight), Draw(ddaRandomWeight)); break;
        }
    }

    // Two alike, and on the last reel what stands beside them on the strip.
    void NearWin(Symbols symbol, bool below)
    {
        int stop = getMidSymbolID(symbol);
        if (stop == lastTrippleWinSymbol) stop = Draw(ddaRandomWeight);
        ShowAll(stop);
        randSymb[^1] = (below ? stop - 1 : stop + 1) switch { -1 => 1, 7 => 5, var beside => beside };
    }

    void Triple(float[] weights)
    {
        int stop = Draw(weights);
        if (stop == lastTrippleWinSymbol) stop = Draw(weights);
        ShowAll(stop);
    }

    void Triple(Symbols symbol)
    {
        int stop = getMidSymbolID(symbol);
        if (stop == lastTrippleWinSymbol) Become(DDAPresetTaskType.NoWins);
        else ShowAll(stop);
    }

    void SmallWin(float[] weights, bool twice)
    {
        var won = Sample(weights);
        var other = Sample(ddaNoSmallWinWeight);
        int first = getMidSymbolID(won);
        var last = Sample(ddaNoSmallWinWeight);
        Show(first, getMidSymbolID(twice ? won : other), getMidSymbolID(last));
    }

    void Stars(bool twice)
    {
        var other = Sample(ddaNoSmallWinWeight);
        int first = getMidSymbolID(Symbols.Star);
        var last = Sample(ddaNoSmallWinWeight);
        Show(first, getMidSymbolID(twice ? Symbols.Star : other), getMidSymbolID(last));
    }

    void NoTriple(float[] weights)
    {
        Symbols one = Sample(weights), other;
        do other = Sample(weights);
        while (other == one);
        int first = getMidSymbolID(one);
        var last = Sample(weights);
        Show(first, getMidSymbolID(other), getMidSymbolID(last));
    }

    void Become(DDAPresetTaskType type)
    {
        dDAPresetTaskType = type;
        TavDDAUpdate();
    }

    void Show(int first, int second, int third)
    {
        (randSymb[0], randSymb[1], randSymb[2]) = (first, second, third);
        lastTrippleWinSymbol = -1;
    }

    void ShowAll(int stop)
    {
        Array.Fill(randSymb, stop);
        lastTrippleWinSymbol = stop;
    }

    static Symbols Sample(float[] weights) => (Symbols)RandFuncs.Sample(weights);

    static int Draw(float[] weights) => getMidSymbolID(Sample(weights));

    // Takes its draw also where there is nothing to choose.
    static int getMidSymbolID(Symbols symbol)
    {
        bool first = RandFuncs.RndRange(0, 100) < 50;
        var (one, other) = middleStops[(int)symbol];
        return first ? one : other;
    }

    // The strips can be edited, the stops cannot: say so when they no longer go together.
    void CheckStrips()
    {
        for (int reel = 0; reel < reels.Length; reel++)
            for (int symbol = 0; symbol < middleStops.Length; symbol++)
                foreach (int stop in (ReadOnlySpan<int>)[middleStops[symbol].Item1, middleStops[symbol].Item2])
                    if (reels[reel].At(stop, row: 1) is var shown && shown != (Symbols)symbol)
                        App.Log.Error($"reel {reel + 1} must hold {(Symbols)symbol} at place {reels[reel].Wrap(stop + 1)}, not {shown}");
    }
}
