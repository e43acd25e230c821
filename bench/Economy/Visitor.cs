using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Settings;
using Hopreel.Common.Core.State;
using Hopreel.Common.Gifts;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

/// <summary>
/// A simulated player, who comes three times a day for up to 60 spins and takes every gift. When carrots run short, the player gets some wherever they are
/// cheapest. A player who has none left and cannot pay for more watches an act to get a few.
/// </summary>
sealed class Visitor(Pastime[] pastimes)
{
    const int Visits = 3,
        SpinsAVisit = 60,
        SecondsASpin = 10,
        FewCarrots = 15,
        CarrotsForAnAct = 5;

    static readonly GameSettings settings = ResourceManager.GetGameSettings();
    static readonly SlotMachineSettings machine = SlotMachineSettings.Default;
    static readonly ReelData[] reels = machine.CreateReels();
    static readonly AdvertisementSettings.Placement acts = ResourceManager.GetSettings<AdvertisementSettings>().placements[PlayType.OnOutOfMoves];

    readonly DdaController outcomes = new(reels);
    readonly WinController wins = new(machine, reels);
    readonly Dictionary<Pastime, (int Coins, int Carrots)> balances = pastimes.ToDictionary(pastime => pastime, _ => (0, 0));
    int today,
        actsToday;

    /// <summary>Seconds for which collected symbols still count twice.</summary>
    int doubleSeconds;

    /// <summary>Seconds for which the rainbow still brings luck.</summary>
    int rainbowSeconds;

    /// <summary>Seconds since the player last watched an act. Each visit begins with a value that allows the next one.</summary>
    int secondsSinceAct;

    public int Level { get; set; } = 1;
    public int Coins { get; private set; } = ResourceManager.GetCurrencySettings().Find(SoftCurrencyType.Coins).startValue;
    public int Carrots { get; private set; } = ResourceManager.GetCurrencySettings().Find(SoftCurrencyType.Carrot).startValue;
    public int Keys { get; private set; }
    public int Spins { get; private set; }
    public int Acts { get; private set; }

    /// <summary>Whether the player has the golden ticket of the season.</summary>
    public bool HasTicket { get; set; }

    /// <summary>The days on which the player had fewer than <see cref="FewCarrots"/> carrots before a spin.</summary>
    public HashSet<int> ShortDays { get; } = [];

    /// <summary>How many visits ended early because the player had no carrot and no way to get one.</summary>
    public int VisitsEndedEarly { get; private set; }

    /// <summary>What each pastime has brought the player, less what it has cost.</summary>
    public IReadOnlyDictionary<Pastime, (int Coins, int Carrots)> Balances => balances;

    /// <summary>How many times each collected symbol counts.</summary>
    public int Collecting => doubleSeconds > 0 ? 2 : 1;

    IEnumerable<Pastime> Open => pastimes.Where(pastime => Level > pastime.OpensAbove(settings));

    /// <param name="day">1 is a Monday.</param>
    public void Live(int day)
    {
        (today, actsToday) = (day, 0);
        Each(pastime => pastime.BeginDay(this, day));
        for (int visit = 0; visit < Visits; visit++)
        {
            // The last act was before this visit, so the player can watch the next one at once.
            secondsSinceAct = acts.time;
            int last = Spins + SpinsAVisit;
            while (Spins < last && HasCarrot())
                Spin();
            if (Spins < last)
                VisitsEndedEarly++;
            Each(pastime => pastime.EndVisit(this));
            doubleSeconds = rainbowSeconds = 0;
        }
    }

    /// <summary>Gives the player some extra coins, and lets them spin as long as they can pay, or up to the limit. Returns the number of spins.</summary>
    public int SpendAll(int maxSpins, int moreCoins = 0)
    {
        Coins += moreCoins;
        int before = Spins;
        while (Spins - before < maxSpins && HasCarrot(watches: false))
            Spin();
        return Spins - before;
    }

    public void Pay(int coins) => Coins -= coins;

    public void Take(GiftPack pack)
    {
        foreach (var gift in pack.Draw())
            Take(gift.Goods, gift.CountAt(Level));
    }

    public void Take(Goods goods, int count)
    {
        if (goods == Goods.Coins)
            Coins += count;
        if (goods == Goods.Carrots)
            Carrots += count;
        if (goods == Goods.DoubleCollect)
            doubleSeconds += count;
        if (goods == Goods.Rainbow)
            rainbowSeconds += count;
        if (goods == Goods.Of(SoftCurrencyType.Keys))
            Keys += count;
        if (Keys < UINotEnoughKeysWindow.KeysPerChest)
            return;
        Keys -= UINotEnoughKeysWindow.KeysPerChest;
        Take(GiftPack.Of("KeyChest"));
    }

    bool HasCarrot(bool watches = true)
    {
        if (Carrots < FewCarrots)
            ShortDays.Add(today);
        while (Carrots < FewCarrots && Open.Where(pastime => pastime.CarrotPrice <= Coins).MinBy(pastime => pastime.CarrotPrice) is { } cheapest)
            RecordBalance(cheapest, () =>
            {
                Coins -= cheapest.CarrotPrice!.Value;
                cheapest.GetCarrots(this);
            });
        if (watches && Carrots == 0 && secondsSinceAct >= acts.time && actsToday < acts.watchLimitsEachDay)
        {
            Carrots += CarrotsForAnAct;
            (secondsSinceAct, actsToday, Acts) = (0, actsToday + 1, Acts + 1);
        }
        return Carrots > 0;
    }

    void Spin()
    {
        Carrots--;
        Spins++;
        doubleSeconds = Math.Max(0, doubleSeconds - SecondsASpin);
        outcomes.IsLucky = rainbowSeconds > 0;
        rainbowSeconds = Math.Max(0, rainbowSeconds - SecondsASpin);
        secondsSinceAct += SecondsASpin;
        wins.SearchWinSymbols(outcomes.ManulUpdateRNGAction());
        Coins += wins.GetWinCoins();
        foreach (var line in wins.linesController.Lines)
            if (line.win is { WinEvent: < Symbols.End and var symbol } && new LinePrize(machine, symbol) is var prize)
                Take(prize.Goods, Pick(prize));
        Each(pastime => pastime.Spin(this, wins));
    }

    // The prizes are hidden, so the player picks at random.
    static int Pick(LinePrize prize) => prize.HiddenAmounts.OrderBy(_ => App.Random.Value).Take(prize.PickCount).Sum();

    void Each(Action<Pastime> step)
    {
        foreach (var pastime in Open.ToArray())
            RecordBalance(pastime, () => step(pastime));
    }

    void RecordBalance(Pastime pastime, Action step)
    {
        var (coins, carrots) = (Coins, Carrots);
        step();
        var balance = balances[pastime];
        balances[pastime] = (balance.Coins + Coins - coins, balance.Carrots + Carrots - carrots);
    }
}
