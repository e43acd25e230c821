namespace Hopreel.Common.Core.State;

/// <summary>What the player bought for money and which offers he saw. Ads, offers and the shop decide by it.</summary>
public sealed class IAPHistory : SavedRecord
{
    /// <summary>Dollars that must have been paid at once.</summary>
    const float DepositorValue = 2.99f;

    public int TDStartTime;
    public int TDEndTime;
    public int _tdLocation;
    public List<IAPHistoryItem> _itemsList = [];
    public List<IAPHistoryViewedOffer> _viewedOffersList = [];
    public int _firstLaunchUnixTime = DateTimeUtils.GetCurrentTime();
    public float TotalMoneySpent;
    public int LastPurchaseUnixTime;
    public int DepositsOnLvl;
    public float Gross;
    public float LastDepositValue;
    public float MaxDepositValue;

    // Kept, but not read.
    public int DepositsBeforeLevel;
    public int IapGroup;

    /// <summary>When this save began; now if a clock that ran ahead has been set right since.</summary>
    public int FirstLaunchUnixTime => Math.Min(_firstLaunchUnixTime, DateTimeUtils.GetCurrentTime());

    /// <summary>Someone who has paid more than small change at once. He gets no act that he has not asked for.</summary>
    public bool IsDepositor() => MakesDepositor(MaxDepositValue);

    /// <param name="price">Dollars.</param>
    public static bool MakesDepositor(float price) => price >= DepositorValue;

    /// <summary>Whole dollars, rounded up.</summary>
    public int GetTotalMoneySpentCeil() => (int)MathF.Ceiling(TotalMoneySpent);

    public int GetDaysFromFirstLaunch() => GetSecondsFromFirstLaunch() / DateTimeUtils.SECONDS_IN_DAY;

    public int GetSecondsFromFirstLaunch() => DateTimeUtils.GetCurrentTime() - FirstLaunchUnixTime;

    public int GetDaysWithoutPurchase() =>
        Math.Max(0, DateTimeUtils.GetCurrentTime() - Math.Max(LastPurchaseUnixTime, FirstLaunchUnixTime)) / DateTimeUtils.SECONDS_IN_DAY;

    /// <summary>Whether it was bought as it is offered now: an offer that is made again has a higher version.</summary>
    public bool IsProductPurchased(string key, int offerVersion = 0) => ItemsOf(key).Any(item => item.OfferVersion >= offerVersion);

    /// <summary>Save in the same frame.</summary>
    /// <param name="moneySpent">Dollars.</param>
    /// <param name="onLevel">From a window of the machine, not of the map.</param>
    public void AddNewPurchase(string key, float moneySpent, int offerVersion, bool onLevel = false)
    {
        LastPurchaseUnixTime = AddItem(key, offerVersion).LastPurchaseUnixTime;
        if (onLevel) (Gross, DepositsOnLvl) = (Gross + moneySpent, DepositsOnLvl + 1);
        else DepositsBeforeLevel++;
        LastDepositValue = moneySpent;
        TotalMoneySpent += moneySpent;
        MaxDepositValue = Math.Max(MaxDepositValue, moneySpent);
    }

    /// <summary>An offer for coins was taken, which makes nobody a buyer. Save in the same frame.</summary>
    public void AddCoinPurchase(string key, int offerVersion) => AddItem(key, offerVersion);

    public void AddOfferView(string id, int offerVersion)
    {
        if (id == "") return;
        if (ViewOf(id) is not { } view) _viewedOffersList.Add(view = new() { Id = id });
        view.viewdate = DateTimeUtils.GetCurrentDate0HourTimeUtc();
        view.OfferVersion = Math.Max(view.OfferVersion, offerVersion);
    }

    /// <summary>Somebody travels from fair to fair. He stays a day, and the first start after one more day meets him again.</summary>
    public void MeetTraveller()
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (TDStartTime > 0 && now >= TDStartTime && now - TDStartTime <= 2 * DateTimeUtils.SECONDS_IN_DAY) return;
        (TDStartTime, TDEndTime) = (now, now + DateTimeUtils.SECONDS_IN_DAY);
        _tdLocation++;
    }

    /// <inheritdoc cref="IsProductPurchased"/>
    public bool IsOfferViewed(string id, int offerVersion) => ViewOf(id)?.OfferVersion >= offerVersion;

    public bool IsOfferViewedToday(string id, int offerVersion) =>
        IsOfferViewed(id, offerVersion) && ViewOf(id)!.viewdate >= DateTimeUtils.GetCurrentDate0HourTimeUtc();

    IAPHistoryItem AddItem(string key, int offerVersion)
    {
        string scene = App.Scenes.Active;
        var item = _itemsList.Find(item => item.ProductKey == key && item.sceneName == scene);
        if (item == null) _itemsList.Add(item = new() { ProductKey = key, sceneName = scene });
        item.PurchaseCount++;
        item.OfferVersion = Math.Max(item.OfferVersion, offerVersion);
        item.LastPurchaseUnixTime = Math.Max(item.LastPurchaseUnixTime, DateTimeUtils.GetCurrentTime());
        return item;
    }

    IEnumerable<IAPHistoryItem> ItemsOf(string key) => _itemsList.Where(item => item.ProductKey == key);

    IAPHistoryViewedOffer? ViewOf(string id) => _viewedOffersList.Find(view => view.Id == id);
}

/// <summary>One for each product and scene that it was bought in.</summary>
public sealed class IAPHistoryItem : SavedRecord
{
    public string ProductKey = "";
    public int PurchaseCount;
    public int LastPurchaseUnixTime;
    public int OfferVersion;
    public string sceneName = "";
}

public sealed class IAPHistoryViewedOffer : SavedRecord
{
    public string Id = "";

    /// <summary>The UTC midnight before the latest view.</summary>
    public int viewdate;

    public int OfferVersion;
}
