namespace Hopreel.Common.Core.State;

/// <summary>The player's purchases and the offers that they have seen. Ads, offers and the shop depend on it.</summary>
public sealed class IAPHistory : SavedRecord
{
    /// <summary>In US dollars. A player who has paid this much in a single purchase is a depositor.</summary>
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

    // These two fields are stored, but never read.
    public int DepositsBeforeLevel;
    public int IapGroup;

    /// <summary>The Unix time at which this save was created. Never in the future, even if the clock was ahead at that time.</summary>
    public int FirstLaunchUnixTime => Math.Min(_firstLaunchUnixTime, DateTimeUtils.GetCurrentTime());

    /// <summary>Whether the player has ever made a larger purchase. Such players see no acts (the game's ads) that they have not asked for.</summary>
    public bool IsDepositor() => MakesDepositor(MaxDepositValue);

    /// <param name="price">In US dollars.</param>
    public static bool MakesDepositor(float price) => price >= DepositorValue;

    /// <summary>Returns how much the player has spent, in US dollars, rounded up.</summary>
    public int GetTotalMoneySpentCeil() => (int)MathF.Ceiling(TotalMoneySpent);

    public int GetDaysFromFirstLaunch() => GetSecondsFromFirstLaunch() / DateTimeUtils.SECONDS_IN_DAY;

    public int GetSecondsFromFirstLaunch() => DateTimeUtils.GetCurrentTime() - FirstLaunchUnixTime;

    public int GetDaysWithoutPurchase()
    {
        int now = DateTimeUtils.GetCurrentTime();
        // Corrects a time in the future, which was stored while the computer's clock was ahead. Until then, the player would count as a buyer of today.
        LastPurchaseUnixTime = Math.Min(LastPurchaseUnixTime, now);
        return (now - Math.Max(LastPurchaseUnixTime, FirstLaunchUnixTime)) / DateTimeUtils.SECONDS_IN_DAY;
    }

    /// <summary>
    /// Whether the product was bought in this version of its offer or a later one. An offer that is repeated has a higher version, so it can be bought again.
    /// </summary>
    public bool IsProductPurchased(string key, int offerVersion = 0) => FindPurchases(key).Any(item => item.OfferVersion >= offerVersion);

    /// <summary>Records a purchase for money. The caller must save the game in the same frame.</summary>
    /// <param name="moneySpent">In US dollars.</param>
    /// <param name="onLevel">Whether the player bought it at the slot machine, not on the map.</param>
    public void AddNewPurchase(string key, float moneySpent, int offerVersion, bool onLevel = false)
    {
        LastPurchaseUnixTime = AddItem(key, offerVersion).LastPurchaseUnixTime;
        if (onLevel)
            (Gross, DepositsOnLvl) = (Gross + moneySpent, DepositsOnLvl + 1);
        else
            DepositsBeforeLevel++;
        LastDepositValue = moneySpent;
        TotalMoneySpent += moneySpent;
        MaxDepositValue = Math.Max(MaxDepositValue, moneySpent);
    }

    /// <summary>Records an offer that was bought for coins, which does not count as spending money. The caller must save the game in the same frame.</summary>
    public void AddCoinPurchase(string key, int offerVersion) => AddItem(key, offerVersion);

    public void AddOfferView(string id, int offerVersion)
    {
        if (id == "")
            return;
        if (FindViewedOffer(id) is not { } view)
            _viewedOffersList.Add(view = new() { Id = id });
        view.viewdate = DateTimeUtils.GetCurrentDate0HourTimeUtc();
        view.OfferVersion = Math.Max(view.OfferVersion, offerVersion);
    }

    /// <summary>
    /// Starts the next visit of the traveller, who brings a special offer for one day. Does nothing until two days after the last visit began.
    /// </summary>
    public void StartTravellerVisit()
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (TDStartTime > 0 && now >= TDStartTime && now - TDStartTime <= 2 * DateTimeUtils.SECONDS_IN_DAY)
            return;
        (TDStartTime, TDEndTime) = (now, now + DateTimeUtils.SECONDS_IN_DAY);
        _tdLocation++;
    }

    /// <summary>Whether the player has seen this version of an offer or a later one.</summary>
    public bool IsOfferViewed(string id, int offerVersion) => FindViewedOffer(id)?.OfferVersion >= offerVersion;

    public bool IsOfferViewedToday(string id, int offerVersion) =>
        IsOfferViewed(id, offerVersion) && FindViewedOffer(id)!.viewdate >= DateTimeUtils.GetCurrentDate0HourTimeUtc();

    IAPHistoryItem AddItem(string key, int offerVersion)
    {
        string scene = App.Scenes.Active;
        var item = _itemsList.Find(item => item.ProductKey == key && item.sceneName == scene);
        if (item == null)
            _itemsList.Add(item = new() { ProductKey = key, sceneName = scene });
        item.PurchaseCount++;
        item.OfferVersion = Math.Max(item.OfferVersion, offerVersion);
        item.LastPurchaseUnixTime = Math.Max(item.LastPurchaseUnixTime, DateTimeUtils.GetCurrentTime());
        return item;
    }

    IEnumerable<IAPHistoryItem> FindPurchases(string key) => _itemsList.Where(item => item.ProductKey == key);

    IAPHistoryViewedOffer? FindViewedOffer(string id) => _viewedOffersList.Find(view => view.Id == id);
}

/// <summary>The purchases of one product in one scene.</summary>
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

    /// <summary>Midnight (UTC) of the day on which the player last saw the offer, as Unix time.</summary>
    public int viewdate;

    public int OfferVersion;
}
