using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Step = Hopreel.Game.Seasonal.Treasure.EndlessTreasurePresetSettings.Step;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>
/// Manages the treasure hunt: a series of treasures, each deeper in the ground than the one before. Some are free. Others have to be bought, and the
/// shop hands them over. The hunt begins anew each week.
/// </summary>
public sealed class EndlessTreasureController : SceneSingleton<EndlessTreasureController>
{
    /// <summary>Raised when the hunt of another week has begun.</summary>
    public event Action? HuntBegan;

    public bool IsOpen => Settings.steps.Count > 0 && GameController.Instance!.IsAbove(settings => settings.EndlessTreasureOpenMatchLevel);

    /// <summary>Index of the next treasure, from 0 on.</summary>
    public int Place => Data.TreasureToday.currentRewardIndex;

    /// <summary>Index of the deepest treasure that is visible. There are always some below the next one.</summary>
    public int LastSeen => Math.Max(Settings.steps.Count, Place + Settings.repeated) - 1;

    /// <summary>Whether the player can take a free treasure now.</summary>
    public bool Waits => IsOpen && At(Place).productID == "";

    public int SecondsLeft => Data.CurrentEndlessTreasureEndingTime - GameServerTimer.GetServerTime();

    static EndlessTreasurePresetSettings Settings => EndlessTreasurePresetSettings.Current;

    static EndlessTreasureData Data => StorageController.Part<EndlessTreasureData>();

    /// <summary>The treasure with this index.</summary>
    public Step At(int place) => Settings.steps[StepAt(place)];

    /// <summary>Gives the player a free treasure, as pending rewards. Returns an empty list if it is not the next one, or has to be bought.</summary>
    public List<PendingReward> Claim(int place)
    {
        if (place != Place || !Waits) return [];
        var reward = At(place).reward;
        Finish(StepAt(place));
        return reward.Owe();
    }

    /// <summary>Lets the player buy the next treasure, or tells them that it cannot be bought now.</summary>
    public void Buy(int place)
    {
        if (place != Place) return;
        if (ProductAt(place) is { } product) IapController.Instance!.BuyProductID(product);
        else UILostConnectionPopup.Tell(IapController.WhyClosed);
    }

    /// <summary>
    /// The product that has to be bought for this treasure. Null if the treasure is free, or if the game server's offer or the store's price has not
    /// arrived yet.
    /// </summary>
    public IAPProduct? ProductAt(int place) =>
        IapController.Instance!.ProductsStorage.GetItemByProductKey(At(place).productID) is { IsProductInitialized: true } product ? product : null;

    /// <summary>Notes that the player has seen the hunt. Returns true if it is the first time this week.</summary>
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
        // Also skips treasures that were bought already: a purchase that arrives late may have brought one before its turn.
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

    // The progress is saved together with the goods.
    void OnPurchase(IAPProduct product)
    {
        int step = Settings.steps.FindIndex(step => step.productID == product.Key);
        if (step < 0) return;
        // A purchase that arrives late counts for the current week.
        FollowCalendar();
        Finish(step);
    }
}
