using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Ui.Rewards;

/// <summary>
/// Lets rewards fly to their counters and credits them as they land, so whoever hands one over must not credit it too.
/// A flight starts with the call and needs nobody: the routine that is handed back only waits for the last landing.
/// Nothing is saved here.
/// </summary>
public sealed partial class UIAnimationAssistant
{
    /// <summary>One flies for a few, a stream of seven for any more. The counter climbs by the others in quick steps meanwhile.</summary>
    const int FewestInStream = 6, MostInStream = 7, Steps = 10;

    const float StepGap = .03f;

    public static UIAnimationAssistant main { get; } = new();

    static GameController? Game => GameController.Instance;

    static UIGameWindow? Hud => UIGameWindow.Instance;

    // Boosters have no counter: they go to where the game starts from.
    static SceneObject? BoosterPlace => Hud?.Find("Tab.Map");

    static SceneObject Layer => Hud?.TopContainerForFlyingTrans ?? App.Root;

    /// <summary>The counter in front of all others: a window over the HUD may have its own.</summary>
    public static UICurrencyItem? CounterOf(SoftCurrencyType type) =>
        Hud?.GetAllBelow<UICurrencyItem>().FindLast(counter => counter.Type == type) ?? Hud?.CurrencyController.GetCurrencyItem(type);

    public IEnumerator<Wait> FlyCoinRewardsRoutine(int coinCount, Vector2 fromPos, Vector2 toPos) =>
        FlyCoins(fromPos, toPos, new(coinCount, coins => Game?.AddCurrency(coins, SoftCurrencyType.Coins)));

    /// <summary>Changes only the number on the HUD's counter, for coins that are credited elsewhere.</summary>
    public IEnumerator<Wait> FlyFakeCoinRewardsRoutine(int coinCount, Vector2 fromPos, Vector2 toPos) =>
        FlyCoins(fromPos, toPos, new(coinCount, coins => CounterOf(SoftCurrencyType.Coins)?.ShowMore(coins)));

    /// <summary>Lets carrots fly one by one, from the middle of the screen to the counter that the player sees when no places are given.</summary>
    /// <param name="within">Seconds in which all leave; without it they take their time.</param>
    public void TryShowFlyCarrotsRewardsWithData(int carrotCount, SceneObject? from = null, SceneObject? toTrans = null, float within = 0) =>
        Fly(within > 0 ? Flight.Carrot with { Gap = within / carrotCount } : Flight.Carrot,
            from?.WorldPosition ?? Vector2.Zero, toTrans ?? CounterOf(SoftCurrencyType.Carrot)?.Icon,
            new(carrotCount, carrots => Game?.AddRewardCarrots(carrots, ignoreSave: true)), flying: carrotCount);

    public IEnumerator<Wait> FlyLifeRewardsRoutine(Vector2 fromPos, int lifeCount) =>
        Fly(Flight.Lives, fromPos, Hud?.Hearts.Icon, new(lifeCount, lives => Game?.RefillHearts(lives)));

    /// <param name="liftime">Minutes.</param>
    public IEnumerator<Wait> FlyTimedLifeRewardsRoutine(Vector2 fromPos, int liftime) =>
        Fly(Flight.InfiniteLives, fromPos, Hud?.Hearts.Icon, new(liftime, minutes => Game?.UseInfinityLives(minutes * 60)));

    public IEnumerator<Wait> FlyBoosterRewardsRoutine(Vector2 fromPos, BoosterType boosterType, int flyCount) =>
        Fly(Flight.Booster(boosterType), fromPos, BoosterPlace, new(flyCount, boosters => Game?.AddBooster(boosterType, boosters)), flying: flyCount);

    /// <param name="applyGift">Starts the timed booster; called once.</param>
    public IEnumerator<Wait> FlyTimedBoosterRewardsRoutine(Vector2 fromPos, BoosterType boosterType, Action applyGift) =>
        Fly(Flight.Booster(boosterType), fromPos, BoosterPlace, new(1, _ => applyGift()));

    /// <param name="applyGift">Starts the double gain, whose countdown the HUD then shows; called once.</param>
    public IEnumerator<Wait> DoubleCollectRewardsRoutineStep4ToLevelButton(Vector2 fromPos, Action applyGift) =>
        Fly(Flight.DoubleCollect, fromPos, BoosterPlace, new(1, _ =>
        {
            applyGift();
            Hud?.UpdateElements();
        }));

    /// <summary>A coin from each place, only shown: what the reels pay is credited at once, and its counter waits for them.</summary>
    public void ShowWonCoins(IEnumerable<Vector2> places)
    {
        if (CounterOf(SoftCurrencyType.Coins) is not { } counter) return;
        var flight = Flight.WonCoin;
        counter.HoldFor(flight.Way);
        int flying = 0;
        foreach (var from in places)
            App.After(flying++ * flight.Gap, () => flight.Launch(Layer, from, counter.Icon.WorldPosition, counter.PlayCoinHittedAnimation));
    }

    /// <summary>A star that is only shown.</summary>
    public IEnumerator<Wait> FlyStarRewardsRoutine(Vector2 fromPos, SceneObject toTrans) => Fly(Flight.Star, fromPos, toTrans, new(1, _ => { }));

    /// <summary>What a daily quest has collected, only shown: the quest counts for itself.</summary>
    public IEnumerator<Wait> DailyQuestCollectedChipFlyRoutine(SceneObject fromTrans, SceneObject toTrans, int chipCount)
    {
        int flying = InFlight(chipCount);
        return Fly(Flight.Chip, fromTrans.WorldPosition, toTrans, new(flying, _ => { }), flying);
    }

    static IEnumerator<Wait> FlyCoins(Vector2 from, Vector2 to, PendingReward reward)
    {
        int flying = InFlight(reward.Left), rest = reward.Left - flying, step = Math.Max(1, rest / Steps);
        if (flying > 0) AudioManager.Instance?.PlayUISound("coinappear");
        Launch(Flight.Coin, from, to, flying, () =>
        {
            reward.Land(1);
            CounterOf(SoftCurrencyType.Coins)?.PlayCoinHittedAnimation();
        });
        for (int i = 0; rest > 0; i++)
        {
            int part = i < Steps ? Math.Min(step, rest) : rest;
            App.After(flying * Flight.Coin.Gap + i * StepGap, () => reward.Land(part));
            rest -= part;
        }
        return Landing(reward);
    }

    /// <param name="flying">How many fly, each with an equal part.</param>
    static IEnumerator<Wait> Fly(Flight flight, Vector2 from, SceneObject? target, PendingReward reward, int flying = 1)
    {
        if (target == null) reward.LandAll();
        if (!reward.HasLanded)
        {
            int part = reward.Left / flying;
            Launch(flight, from, target!.WorldPosition, flying, () =>
            {
                reward.Land(part);
                Hit(target);
            });
        }
        return Landing(reward);
    }

    static void Launch(Flight flight, Vector2 from, Vector2 to, int count, Action landed)
    {
        if (count == 0) return;
        flight.Launch(Layer, from, to, landed);
        for (int i = 1; i < count; i++) App.After(i * flight.Gap, () => flight.Launch(Layer, from, to, landed));
        Flight.Burst(Layer, from, 1);
    }

    static IEnumerator<Wait> Landing(PendingReward reward)
    {
        yield return Wait.Until(() => reward.HasLanded);
    }

    static int InFlight(int count) => count < FewestInStream ? Math.Clamp(count, 0, 1) : Math.Min(count, MostInStream);

    static void Hit(SceneObject target)
    {
        if (target.GetAbove<UICurrencyItem>() is { } counter) counter.PlayCoinHittedAnimation();
        else target.ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);
    }
}
