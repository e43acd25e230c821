using Hopreel.Game.Ads;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>What a turn of the wheel costs: the very first nothing, the first of a day an act, all others coins.</summary>
public sealed class WheelController : SceneSingleton<WheelController>
{
    readonly WheelSettings settings = ResourceManager.GetSettings<WheelSettings>();

    /// <summary>Coins for the next turn.</summary>
    public int Price => settings.PriceAfter(Data.turns);

    /// <summary>Whether today's first turn, for an act, still waits.</summary>
    public static bool HasFreeTurn => AdvertisementManager.Instance!.SecondsLeft(PlayType.OnTurnplate) == 0;

    /// <summary>Whoever has never turned it has a turn for nothing.</summary>
    public static bool HasPresent => !Data.hasTurned;

    static WheelData Data => StorageController.Part<WheelData>();

    /// <summary>Takes the price. Let the wheel turn in the same frame.</summary>
    public bool TryPay()
    {
        int price = Price;
        if (!GameController.Instance!.TrySpendCoins(price)) return false;
        Data.turns++;
        AnalyticsController.Track(new CoinsSpent(price, "wheel"));
        return true;
    }

    /// <summary>The wheel turns, whatever has paid for it.</summary>
    public void NoteTurn() => Data.hasTurned = true;

    protected override void OnUpdate()
    {
        if (DateTimeUtils.MoveOn(ref Data.day)) Data.turns = 0;
    }
}
