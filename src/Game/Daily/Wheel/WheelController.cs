using Hopreel.Common.Gifts;
using Hopreel.Game.Ads;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// Decides what a turn of the bonus wheel costs and wins. A player's very first turn is free. For the first
/// turn of each day, the player watches an act (a short show in place of an ad). All other turns cost coins.
/// </summary>
public sealed class WheelController : SceneSingleton<WheelController>
{
    readonly WheelSettings settings = ResourceManager.GetSettings<WheelSettings>();

    /// <summary>The price of the next turn in coins.</summary>
    public int Price => settings.PriceAfter(Data.turns);

    /// <summary>Whether today's first turn is still available. The player pays for it by watching an act, not with coins.</summary>
    public static bool CanPayWithAct => AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnTurnplate) == 0;

    /// <summary>Whether the player has never turned the wheel, so that the next turn is free.</summary>
    public static bool IsNextTurnFree => !Data.hasTurned;

    static WheelData Data => StorageController.Part<WheelData>();

    /// <summary>
    /// Takes the price for a turn, or returns false if the player has too few coins. Call
    /// <see cref="Turn"/> in the same frame, so that the same save contains the payment and the prize.
    /// </summary>
    public bool TryPay()
    {
        int price = Price;
        if (!GameController.Instance.TrySpendCoins(price))
            return false;
        Data.turns++;
        AnalyticsController.Track(new CoinsSpent(price, "match3", "Turnplate"));
        return true;
    }

    /// <summary>Decides and saves the prize of a turn, whether the player paid with coins, watched an act or got the turn for free.</summary>
    /// <returns>The number of the field where the wheel must stop, and the prize, which the player still has to receive.</returns>
    public (int Field, PendingReward Prize) Turn()
    {
        // New players win carrots with their first turn, so that they can go on playing at the slot machine.
        int field = IsNextTurnFree ? settings.rewards.FindIndex(static gift => gift.Goods == Goods.Carrots) : -1;
        if (field < 0)
            new WeightedCollection<Gift> { Collection = settings.rewards }.GetRandomWeightedItem(out field);
        Data.hasTurned = true;
        return (field, new GiftPack { gifts = [settings.rewards[field]] }.RecordAsPending("Wheel")[0]);
    }

    protected override void OnUpdate()
    {
        if (DateTimeUtils.TryStartNewDay(ref Data.day))
            Data.turns = 0;
    }
}
