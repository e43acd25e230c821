using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>
/// Lets rewards fly to their counters. A flight starts with the call and needs nobody: the routine that is handed back only
/// waits for the last landing.
/// </summary>
public sealed partial class UIAnimationAssistant
{
    public static UIAnimationAssistant main { get; } = new();

    static UIGameWindow? Hud => UIGameWindow.Instance;

    static SceneObject Layer => Hud?.TopContainerForFlyingTrans ?? App.Root;

    /// <summary>The counter in front of all others: a window over the HUD may have its own. All bars keep the same ones.</summary>
    public static UICurrencyItem? CounterOf(SoftCurrencyType type)
    {
        var counter = Hud?.CurrencyController.GetCurrencyItem(type);
        foreach (var bar in Hud?.GetAllBelow<UICurrencyController>() ?? []) counter = bar.GetCurrencyItem(type);
        return counter;
    }

    /// <summary>Shows the player what he gets, and gives it as it lands.</summary>
    /// <param name="from">The middle of the screen, if nothing is said.</param>
    /// <param name="within">Seconds in which all leave; without it they take their time.</param>
    /// <param name="most">So many fly at most, beside other rewards; without it as many as the kind likes.</param>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from = default, float within = 0, int most = int.MaxValue)
    {
        if (reward.Goods is not { } goods) return Landing(() => true);
        var flight = Flight.Of(goods);
        flight = flight with { Most = Math.Min(flight.Most, most) };
        if (within > 0) flight = flight with { Gap = within / Math.Min(reward.Left, flight.Most) };
        return Fly(reward, from, flight);
    }

    /// <summary>The same in another manner than is usual for its kind.</summary>
    public IEnumerator<Wait> Fly(PendingReward reward, Vector2 from, Flight flight)
    {
        if (reward.Goods is not { } goods) return Landing(() => true);
        reward.IsOnItsWay = true;
        return Fly(flight, from, PlaceOf(goods), reward.Left, reward.Land);
    }

    /// <summary>Coins from each place, only shown: what the reels pay is credited at once, and its counter waits for them.</summary>
    /// <param name="each">Several gather above their place before they leave.</param>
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

    /// <summary>What the player has by now, only shown: its counter waits for the first to land.</summary>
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

    /// <summary>
    /// What a daily quest has collected, only shown: first how many, then the things themselves. The quest counts for itself.
    /// </summary>
    /// <param name="toTrans">The quest's picture of what it collects; the same flies to it.</param>
    /// <param name="chipCount">With what a running double bonus adds.</param>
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

    // Boosters have no counter: they go to where the game starts from.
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
