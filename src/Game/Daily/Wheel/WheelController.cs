using Hopreel.Game.Ads;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// Decides what the next turn of the bonus wheel costs: nothing for a player's very first turn, an act for the first one of a day, coins for all others.
/// </summary>
public sealed class WheelController : SceneSingleton<WheelController>
{
    readonly WheelSettings settings = ResourceManager.GetSettings<WheelSettings>();

    /// <summary>The price of the next turn in coins.</summary>
    public int Price => settings.PriceAfter(Data.turns);

    /// <summary>Whether today's first turn is still available, which costs an act and no coins.</summary>
    public static bool CanPayWithAct => AdvertisementManager.Instance!.SecondsLeft(PlayType.OnTurnplate) == 0;

    /// <summary>Whether the player has never turned the wheel, so that the next turn is free.</summary>
    public static bool IsNextTurnFree => !Data.hasTurned;

    static WheelData Data => StorageController.Part<WheelData>();

    /// <summary>
    /// Takes the price for a turn, or returns false if the player has too few coins. Start the turn in the same frame, so that one save holds both.
    /// </summary>
    public bool TryPay()
    {
        int price = Price;
        if (!GameController.Instance!.TrySpendCoins(price))
            return false;
        Data.turns++;
        AnalyticsController.Track(new CoinsSpent(price, "wheel"));
        return true;
    }

    /// <summary>Called for each turn, however it was paid for.</summary>
    public void NoteTurn() => Data.hasTurned = true;

    protected override void OnUpdate()
    {
        if (DateTimeUtils.TryStartNewDay(ref Data.day))
            Data.turns = 0;
    }
}
