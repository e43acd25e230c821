namespace Hopreel.Game.Shop.Store;

/// <summary>What the player bought for money and which offers he saw.</summary>
public sealed class IAPHistory
{
    public int TDStartTime;
    public int TDEndTime;
    public int _tdLocation;
    public List<IAPHistoryItem> _itemsList = [];
    public List<IAPHistoryViewedOffer> _viewedOffersList = [];
    public int _firstLaunchUnixTime = DateTimeUtils.GetCurrentTime();
    public float TotalMoneySpent;
    public int LastPurchaseUnixTime;
    public int DepositsBeforeLevel;
    public int DepositsOnLvl;
    public int IapGroup;
    public float Gross;
    public float LastDepositValue;
    public float MaxDepositValue;

    /// <summary>When this save began; now if a clock that ran ahead has been set right since.</summary>
    public int FirstLaunchUnixTime => Math.Min(_firstLaunchUnixTime, DateTimeUtils.GetCurrentTime());
}

public sealed class IAPHistoryItem
{
    public string ProductKey = "";
    public int PurchaseCount;
    public int LastPurchaseUnixTime;
    public int OfferVersion;
    public string sceneName = "";
}

public sealed class IAPHistoryViewedOffer
{
    public string Id = "";
    public int viewdate;
    public int OfferVersion;
}
