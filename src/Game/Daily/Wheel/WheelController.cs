using Hopreel.Game.Ads;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// Decides what the next turn of the bonus wheel costs. A player's very first turn is free. For the first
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
    /// Takes the price for a turn, or returns false if the player has too few coins. Start
    /// the turn in the same frame, so that the same save contains the payment and the prize.
    /// </summary>
    public bool TryPay()
    {
        int price = Price;
        if (!GameController.Instance.TrySpendCoins(price))
            return false;
        Data.turns++;
        AnalyticsController.Track(new CoinsSpent(price, "wheel"));
        return true;
    }

    /// <summary>Called for each turn of the wheel, whether the player paid with coins, watched an act or got the turn for free.</summary>
    public void MarkWheelAsTurned() => Data.hasTurned = true;

    protected override void OnUpdate()
    {
        if (DateTimeUtils.TryStartNewDay(ref Data.day))
            Data.turns = 0;
    }
}
