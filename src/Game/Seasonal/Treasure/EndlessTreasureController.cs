using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Step = Hopreel.Game.Seasonal.Treasure.EndlessTreasurePresetSettings.Step;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>
/// The treasure hunt: one treasure after another, ever deeper in the ground. Some are free; others are bought, and the shop hands them
/// over. It begins anew each week.
/// </summary>
public sealed class EndlessTreasureController : SceneSingleton<EndlessTreasureController>
{
    /// <summary>Another week has begun.</summary>
    public event Action? HuntBegan;

    public bool IsOpen => Settings.steps.Count > 0 && GameController.Instance!.IsAbove(settings => settings.EndlessTreasureOpenMatchLevel);

    /// <summary>How many treasures the player has got past. The next one is his to take.</summary>
    public int Place => Data.TreasureToday.currentRewardIndex;

    /// <summary>How deep one sees: down to the last treasure, and always to some more.</summary>
    public int LastSeen => Math.Max(Settings.steps.Count, Place + Settings.repeated) - 1;

    /// <summary>A treasure is free, and has not been taken.</summary>
    public bool Waits => IsOpen && At(Place).productID == "";

    public int SecondsLeft => Data.CurrentEndlessTreasureEndingTime - GameServerTimer.GetServerTime();

    static EndlessTreasurePresetSettings Settings => EndlessTreasurePresetSettings.Current;

    static EndlessTreasureData Data => StorageController.Part<EndlessTreasureData>();

    /// <summary>What lies that deep.</summary>
    public Step At(int place) => Settings.steps[StepAt(place)];

    /// <summary>A free treasure is the player's from now on. Nothing when it is not its turn, or has to be bought.</summary>
    public List<PendingReward> Claim(int place)
    {
        if (place != Place || !Waits) return [];
        var reward = At(place).reward;
        Finish(StepAt(place));
        return reward.Owe();
    }

    /// <summary>Lets the player buy the next treasure. He is told when that cannot be.</summary>
    public void Buy(int place)
    {
        if (place != Place) return;
        if (ProductAt(place) is { } product) IapController.Instance!.BuyProductID(product);
        else UILostConnectionPopup.Tell(IapController.WhyClosed);
    }

    /// <summary>What is sold there; null for what is free, and as long as the game server has not offered it and the store knows no price.</summary>
    public IAPProduct? ProductAt(int place) =>
        IapController.Instance!.ProductsStorage.GetItemByProductKey(At(place).productID) is { IsProductInitialized: true } product ? product : null;

    /// <summary>The player looks at the hunt. Whether it is for the first time this week.</summary>
    public bool See()
    {
        if (Data.IsShownToday) return false;
        Data.IsShownToday = true;
        StorageController.Instance!.SaveAll();
        return true;
    }

    protected override void Init()
    {
        IapController.Instance!.ProductPurchased += OnPurchase;
        SpecialOffer.Seasons.Bring(SpecialOfferLocation.EndlessTreasure, () => SecondsLeft);
    }

    protected override void OnUpdate() => FollowCalendar();

    static int StepAt(int place)
    {
        int steps = Settings.steps.Count, repeated = Math.Clamp(Settings.repeated, 1, steps);
        return place < steps ? place : steps - repeated + (place - steps) % repeated;
    }

    static void Finish(int step)
    {
        Mark(step, true);
        ref int place = ref Data.TreasureToday.currentRewardIndex;
        // Also past what a purchase that came late has brought ahead of its turn.
        while (Data.claimed.ElementAtOrDefault(StepAt(place)) == 1)
            if (++place >= Settings.steps.Count) Mark(StepAt(place), false);
        AnalyticsController.Track(new TreasureFound(step + 1));
    }

    static void Mark(int step, bool isTaken)
    {
        while (Data.claimed.Count <= step) Data.claimed.Add(0);
        Data.claimed[step] = isTaken ? 1 : 0;
    }

    void FollowCalendar()
    {
        if (!DateTimeUtils.MoveOnWeek(ref Data.CurrentEndlessTreasureEndingTime)) return;
        Data.claimed.Clear();
        (Data.TreasureToday, Data.IsShownToday) = (default, false);
        HuntBegan.Raise();
    }

    // One save holds it and the goods.
    void OnPurchase(IAPProduct product)
    {
        int step = Settings.steps.FindIndex(step => step.productID == product.Key);
        if (step < 0) return;
        // What comes late counts for the week that runs.
        FollowCalendar();
        Finish(step);
    }
}
