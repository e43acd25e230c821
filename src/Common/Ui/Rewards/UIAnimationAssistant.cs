using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>Lets rewards fly to their counters. Each flight starts and finishes by itself. The returned routine only waits for the last landing.</summary>
public sealed partial class UIAnimationAssistant
{
    /// <summary>All pieces of a reward leave within this many seconds, however many there are.</summary>
    const float MaxLaunchSeconds = 1;

    /// <summary>
    /// The place in front of the tent's roof where collected items are counted, in world units. Lower down, their number would cover the booth's name.
    /// </summary>
    static readonly Vector2 roof = new(0, 2.14f);

    public static UIAnimationAssistant main { get; } = new();

    static UIGameWindow? Hud => UIGameWindow.Instance;

    static SceneObject Layer => Hud?.TopContainerForFlyingTrans ?? App.Root;

    // The rows of counters in all open windows, the frontmost last. If all are hidden, only the HUD's.
    static List<UICurrencyController> Rows
    {
        get
        {
            var rows = UICurrencyController.OpenRows.ToList();
            return rows.Count > 0 || Hud == null ? rows : [Hud.CurrencyController];
        }
    }

    /// <summary>Returns the frontmost counter of a currency, because the windows in front of the HUD have counters of their own.</summary>
    public static UICurrencyItem? CounterOf(SoftCurrencyType type) => FindCounter(Goods.Of(type));

    /// <summary>Lets a reward fly to its counter. The player gets each part of the reward when that part lands.</summary>
    /// <param name="from">Where the reward starts, in world units. By default in the middle of the screen.</param>
    /// <param name="launchSeconds">Seconds in which all pieces leave, at most <see cref="MaxLaunchSeconds"/>; 0 for the usual pace.</param>
    /// <param name="maxPieces">Maximum number of pieces, for a reward that flies beside others. The kind of reward may allow fewer.</param>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from = default, float launchSeconds = 0, int maxPieces = int.MaxValue)
    {
        if (reward.Goods is not { } goods)
            return WaitForLanding(() => true);
        var flight = Flight.Of(goods, reward.AmountLeft);
        flight = flight with { MaxPieces = Math.Min(flight.MaxPieces, maxPieces) };
        if (launchSeconds > 0)
            flight = flight with { Gap = launchSeconds / Math.Min(reward.AmountLeft, flight.MaxPieces) };
        return Fly(reward, from, flight);
    }

    /// <summary>Lets a reward fly to its counter with another <see cref="Flight"/> than the usual one for its kind.</summary>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from, Flight flight)
    {
        if (reward.Goods is not { } goods)
            return WaitForLanding(() => true);
        reward.IsFlying = true;
        return Fly(flight, from, () => FindTarget(goods), reward.AmountLeft, reward.Give);
    }

    /// <summary>
    /// Shows coins that fly from these places to the counter. The win itself is credited at once; the counter only waits for the coins.
    /// </summary>
    /// <param name="coinsPerPlace">How many coins fly from each place. Several coins first gather above the place.</param>
    public void ShowWonCoins(IEnumerable<Vector2> places, int coinsPerPlace)
    {
        if (CounterOf(SoftCurrencyType.Coins) is not { } counter)
            return;
        var flight = coinsPerPlace > 1 ? Flight.GatheredCoin : Flight.WonCoin;
        counter.DelayCounting(flight.RiseSeconds + flight.FlightSeconds);
        int flying = 0;
        foreach (var from in places)
            for (int i = 0; i < coinsPerPlace; i++)
                App.After(flying++ * flight.Gap, () => flight.Launch(Layer, from, counter.Icon, counter.PlayCoinHittedAnimation));
    }

    /// <summary>Lets the late rewards, which the player already has, fly to their counters.</summary>
    public void ShowLateRewards()
    {
        var game = GameController.Instance;
        foreach (var (goods, amount) in game.LateRewards.ToArray())
            Fly(Flight.Of(goods, amount), default, () => FindTarget(goods), amount, landed => game.CountLateReward(goods, landed));
    }

    /// <summary>
    /// Shows what was collected for a quest or an event: the number, and the items that fly to the quest's sign. Changes no progress, because the quest or
    /// event counts the items itself.
    /// </summary>
    /// <param name="toTrans">The picture of the collected item on the quest's sign. Copies of this picture fly there.</param>
    /// <param name="chipCount">How many items were collected, including those that a double bonus adds.</param>
    public IEnumerator<Wait> DailyQuestCollectedChipFlyRoutine(Image toTrans, int chipCount, bool isDoubled)
    {
        bool doubles = isDoubled && GameController.Instance.DoubleBonus.IsRunning;
        var count = Layer.Add(new CollectedCount(chipCount, doubles));
        count.WorldPosition = roof;
        int left = chipCount;
        var flight = Flight.Chip with { Picture = toTrans.Picture };
        App.After(doubles ? CollectedCount.DoublingTime : 0, () => Fly(flight, roof, () => toTrans, chipCount, Land));
        return WaitForLanding(() => left <= 0);

        void Land(int landed)
        {
            left -= landed;
            if (left <= 0)
                count.OrNull()?.ShrinkAndDestroy();
        }
    }

    // Returns the object that a reward flies to. Boosters have no counter, so they fly to the map's tab, from where the player starts the game.
    static SceneObject? FindTarget(Goods goods) =>
        goods.Currency == null && !goods.IsTimed && goods != Goods.Hearts
            ? Hud?.Find("Tab.Map")
            : Rows.LastOrDefault()?.PlacesBeside.GetValueOrDefault(goods) ?? FindCounter(goods)?.Icon;

    // Adds the counter to every row that lacks it, so that all rows show the same counters, and nothing moves when a window closes.
    static UICurrencyItem? FindCounter(Goods goods) => Rows.ConvertAll(row => row.GetItem(goods)).LastOrDefault();

    // Looks for the target again for each piece, because a window may have opened or closed in the meantime.
    static IEnumerator<Wait> Fly(Flight flight, Vector2 from, Func<SceneObject?> findTarget, int amount, Action<int> land)
    {
        int flying = amount < flight.MinAmountToSplit ? Math.Min(amount, 1) : Math.Min(amount, flight.MaxPieces),
            landed = 0;
        flight = flight with { Gap = Math.Min(flight.Gap, MaxLaunchSeconds / flying) };
        var target = findTarget();
        if (target == null)
            land(amount);
        if (target == null || flying == 0)
            return WaitForLanding(() => true);

        // A window may have opened while a bonus doubled the items.
        if (!flight.IsHidden)
        {
            if (flight.StartSound is { } sound)
                AudioManager.PlayUISound(sound);
            Flight.Burst(Layer, from, 1);
        }
        Launch();
        for (int i = 1; i < flying; i++)
            App.After(i * flight.Gap, Launch);
        return WaitForLanding(() => landed == flying);

        void Launch()
        {
            var end = target = findTarget() ?? target;
            flight.Launch(Layer, from, end, () =>
            {
                land(amount / flying + (landed++ < amount % flying ? 1 : 0));
                Hit(end);
            });
        }
    }

    static IEnumerator<Wait> WaitForLanding(Func<bool> isOver)
    {
        yield return Wait.Until(isOver);
    }

    static void Hit(SceneObject target)
    {
        if (target.GetInParents<UICurrencyItem>() is { } counter)
            counter.PlayCoinHittedAnimation();
        else
            target.ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);
    }
}
