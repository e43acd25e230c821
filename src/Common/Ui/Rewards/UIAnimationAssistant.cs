using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>
/// Lets rewards fly to their counters. A flight starts with the call and finishes by itself. The routine that is returned only waits for the last
/// landing.
/// </summary>
public sealed partial class UIAnimationAssistant
{
    public static UIAnimationAssistant main { get; } = new();

    static UIGameWindow? Hud => UIGameWindow.Instance;

    static SceneObject Layer => Hud?.TopContainerForFlyingTrans ?? App.Root;

    /// <summary>
    /// Returns the frontmost counter of a currency, since a window in front of the HUD may have counters of its own. Adds the counter to every row of
    /// counters that does not have it, so that all show the same ones.
    /// </summary>
    public static UICurrencyItem? CounterOf(SoftCurrencyType type)
    {
        var counter = Hud?.CurrencyController.GetCurrencyItem(type);
        foreach (var bar in Hud?.GetAllBelow<UICurrencyController>() ?? []) counter = bar.GetCurrencyItem(type);
        return counter;
    }

    /// <summary>Lets a reward fly to its counter. The player gets each part of it as it lands.</summary>
    /// <param name="from">Where it starts, in world units. By default in the middle of the screen.</param>
    /// <param name="within">Seconds in which all pieces leave; 0 for the usual pace.</param>
    /// <param name="most">The greatest number of pieces, for a reward that flies beside others. The kind of reward may allow fewer.</param>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from = default, float within = 0, int most = int.MaxValue)
    {
        if (reward.Goods is not { } goods) return Landing(() => true);
        var flight = Flight.Of(goods);
        flight = flight with { Most = Math.Min(flight.Most, most) };
        if (within > 0) flight = flight with { Gap = within / Math.Min(reward.Left, flight.Most) };
        return Fly(reward, from, flight);
    }

    /// <summary>The same with another <see cref="Flight"/> than the usual one.</summary>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from, Flight flight)
    {
        if (reward.Goods is not { } goods) return Landing(() => true);
        reward.IsOnItsWay = true;
        return Fly(flight, from, PlaceOf(goods), reward.Left, reward.Land);
    }

    /// <summary>
    /// Shows coins that fly from these places to the counter. The win itself is credited at once; the counter only waits for the coins.
    /// </summary>
    /// <param name="each">Coins from each place. If there are several, they first gather above it.</param>
    public void ShowWonCoins(IEnumerable<Vector2> places, int each)
    {
        if (CounterOf(SoftCurrencyType.Coins) is not { } counter) return;
        var flight = each > 1 ? Flight.GatheredCoin : Flight.WonCoin;
        counter.HoldFor(flight.Rising + flight.Way);
        int flying = 0;
        foreach (var from in places)
            for (int i = 0; i < each; i++)
                App.After(flying++ * flight.Gap, () => flight.Launch(Layer, from, counter.Icon.WorldPosition, counter.PlayCoinHittedAnimation));
    }

    /// <summary>Shows a reward that the player already has. Its counter waits for the first piece to land.</summary>
    public void ShowArrival(Goods goods, int amount)
    {
        var counter = goods.Currency is { } type ? CounterOf(type) : null;
        if (counter?.GetTextValue() is { } balance)
        {
            counter.SetText(balance - amount);
            counter.CountTo(balance);
            counter.HoldFor(float.PositiveInfinity);
        }
        Fly(Flight.Of(goods), default, PlaceOf(goods), amount, _ => counter?.HoldFor(0));
    }

    /// <summary>Shows what was collected for a quest or an event: first the number, then the items themselves. The quest does the counting.</summary>
    /// <param name="toTrans">The picture of the collected item at the quest. The same picture flies there.</param>
    /// <param name="chipCount">Includes what a double bonus adds.</param>
    public IEnumerator<Wait> DailyQuestCollectedChipFlyRoutine(SceneObject fromTrans, Image toTrans, int chipCount, bool isDoubled)
    {
        bool doubles = isDoubled && GameController.Instance!.DoubleBonus.IsRunning;
        var from = fromTrans.WorldPosition;
        var count = Layer.Add(new CollectedCount(chipCount, doubles));
        count.WorldPosition = from;
        int left = chipCount;
        App.After(doubles ? CollectedCount.DoublingTime : 0, () =>
            Fly(Flight.Chip with { Picture = toTrans.Picture }, from, toTrans, chipCount, landed =>
            {
                left -= landed;
                if (left <= 0) count.OrNull()?.Leave();
            }));
        return Landing(() => left <= 0);
    }

    // Boosters have no counter. They fly to the map's tab, from where the player starts the game.
    static SceneObject? PlaceOf(Goods goods) =>
        goods.Currency is { } type ? CounterOf(type)?.Icon
        : goods == Goods.Hearts || goods == Goods.InfiniteLives ? Hud?.Hearts.Icon
        : goods == Goods.DoubleCollect ? Hud?.Find("DoubleCollect")
        : goods == Goods.Rainbow ? Hud?.Find("RainbowTime")
        : Hud?.Find("Tab.Map");

    static IEnumerator<Wait> Fly(Flight flight, Vector2 from, SceneObject? target, int amount, Action<int> land)
    {
        int flying = amount < flight.Fewest ? Math.Min(amount, 1) : Math.Min(amount, flight.Most), landed = 0;
        if (target == null) land(amount);
        if (target == null || flying == 0) return Landing(() => true);

        var to = target.WorldPosition;
        if (flight.Start is { } sound) AudioManager.PlayUISound(sound);
        Flight.Burst(Layer, from, 1);
        Launch();
        for (int i = 1; i < flying; i++) App.After(i * flight.Gap, Launch);
        return Landing(() => landed == flying);

        void Launch() => flight.Launch(Layer, from, to, () =>
        {
            land(amount / flying + (landed++ < amount % flying ? 1 : 0));
            Hit(target);
        });
    }

    static IEnumerator<Wait> Landing(Func<bool> isOver)
    {
        yield return Wait.Until(isOver);
    }

    static void Hit(SceneObject target)
    {
        if (target.GetAbove<UICurrencyItem>() is { } counter) counter.PlayCoinHittedAnimation();
        else target.ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);
    }
}
