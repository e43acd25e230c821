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

    public bool IsOpen => Settings.steps.Count > 0 && GameController.Instance.IsFeatureOpen(settings => settings.EndlessTreasureOpenMatchLevel);

    /// <summary>Index of the next treasure, from 0 on.</summary>
    public int NextIndex => Data.TreasureToday.currentRewardIndex;

    /// <summary>Index of the deepest treasure that is visible. Some treasures are always visible below the next one.</summary>
    public int LastVisibleIndex => Math.Max(Settings.steps.Count, NextIndex + RepeatedCount) - 1;

    /// <summary>Whether the player can take a free treasure now.</summary>
    public bool IsFreeTreasureReady => IsOpen && GetStep(NextIndex).productID == "";

    public int SecondsLeft => Data.CurrentEndlessTreasureEndingTime - GameServerTimer.GetServerTime();

    static EndlessTreasurePresetSettings Settings => EndlessTreasurePresetSettings.Current;

    static int RepeatedCount => Math.Clamp(Settings.repeated, 1, Settings.steps.Count);

    static EndlessTreasureData Data => StorageController.Part<EndlessTreasureData>();

    /// <summary>Returns the settings of the treasure with this index.</summary>
    public Step GetStep(int index) => Settings.steps[GetStepIndex(index)];

    /// <summary>Gives the player a free treasure, as pending rewards. Returns an empty list if the treasure is not the next one, or costs money.</summary>
    public List<PendingReward> Claim(int index)
    {
        if (index != NextIndex || !IsFreeTreasureReady)
            return [];
        var reward = GetStep(index).reward;
        Finish(GetStepIndex(index));
        return reward.RecordAsPending("TreasureHunt");
    }

    /// <summary>Lets the player buy this treasure, or tells them that it cannot be bought now. Does nothing if it is not the next one.</summary>
    public void Buy(int index)
    {
        if (index != NextIndex)
            return;
        if (ProductAt(index) is { } product)
            IapController.Instance.BuyProductID(product);
        else
            UILostConnectionPopup.Tell(IapController.UnavailableMessage);
    }

    /// <summary>
    /// The product that has to be bought for this treasure. Null if the treasure is free, or if the product cannot be bought now, for example because the
    /// store's price has not arrived yet.
    /// </summary>
    public IAPProduct? ProductAt(int index) =>
        IapController.Instance.ProductsStorage.GetItemByProductKey(GetStep(index).productID) is { IsProductInitialized: true } product ? product : null;

    /// <summary>Notes that the player has seen the hunt. Returns true if it is the first time this week.</summary>
    public bool MarkAsSeen()
    {
        if (Data.IsShownToday)
            return false;
        Data.IsShownToday = true;
        StorageController.Instance.SaveAll();
        return true;
    }

    protected override void Init()
    {
        IapController.Instance.ProductPurchased += OnPurchase;
        SpecialOffer.SecondsUntilUseless.Supply(SpecialOfferLocation.EndlessTreasure, () => SecondsLeft);
    }

    protected override void OnUpdate() => CheckWeek();

    // Returns the index of a treasure's step in the settings. There are more treasures than steps, because the last steps are repeated endlessly.
    static int GetStepIndex(int index)
    {
        int steps = Settings.steps.Count;
        return index < steps ? index : steps - RepeatedCount + (index - steps) % RepeatedCount;
    }

    static void Finish(int step)
    {
        Mark(step, true);
        ref int nextIndex = ref Data.TreasureToday.currentRewardIndex;
        // Skips treasures that the player already has, because a purchase that arrives late may have brought one before its turn.
        while (Data.claimed.ElementAtOrDefault(GetStepIndex(nextIndex)) == 1)
            if (++nextIndex >= Settings.steps.Count)
                Mark(GetStepIndex(nextIndex), false);
    }

    static void Mark(int step, bool isTaken)
    {
        while (Data.claimed.Count <= step)
            Data.claimed.Add(0);
        Data.claimed[step] = isTaken ? 1 : 0;
    }

    void CheckWeek()
    {
        if (!DateTimeUtils.TryStartNewWeek(ref Data.CurrentEndlessTreasureEndingTime))
            return;
        Data.claimed.Clear();
        (Data.TreasureToday, Data.IsShownToday) = (default, false);
        HuntBegan.Raise();
    }

    // Marks the treasure that was bought as taken. The shop saves this together with the purchased goods.
    void OnPurchase(IAPProduct product)
    {
        int step = Settings.steps.FindIndex(step => step.productID == product.Key);
        if (step < 0)
            return;
        // Begins a new week first if it is time, because a purchase that arrives late counts for the current week.
        CheckWeek();
        Finish(step);
    }
}
