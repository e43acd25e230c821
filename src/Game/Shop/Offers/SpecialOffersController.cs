using System.Text.Json.Nodes;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>
/// Asks the game server for its offers, and knows which of them the player can get now. The map shows an icon for the best discount, the traveller's offer
/// and the best gift for the clan. These offers also open by themselves, at most <c>RT_SALES_POP_MAX</c> in a run.
/// </summary>
public sealed class SpecialOffersController : SceneSingleton<SpecialOffersController>
{
    /// <summary>Seconds until the server is asked again if it has not answered.</summary>
    const float RetrySeconds = 60;

    /// <summary>Size of the star that shows the discount. A larger one would cover the text of the icon above.</summary>
    const float BurstSide = 92;

    /// <summary>Seconds without any other news on the map before an offer opens by itself.</summary>
    const int MinQuietSeconds = 6;

    /// <summary>Seconds after the player's first start in which no offer opens by itself.</summary>
    const int NewcomerSeconds = 900;

    /// <summary>Preference that stores the Unix time from which an offer may open by itself again.</summary>
    const string NextOpeningKey = "salepoplast";

    static readonly SpecialOfferLocation[] mapLocations = [SpecialOfferLocation.Discount, SpecialOfferLocation.TravelDeal, SpecialOfferLocation.TeamGift];

    readonly Dictionary<string, SpecialOffer> offers = [];
    readonly List<MapIcon> icons = [];

    /// <summary>
    /// A random number that chooses one of several offers of the same priority. It never changes in a run, so that the map keeps showing the same offer.
    /// </summary>
    readonly int randomChoice = App.Random.Range(0, int.MaxValue);

    UIGameWindow? hud;
    int openedCount,
        quietSeconds;
    bool soldForMoney = ShopFeature.SellsForMoney;

    /// <summary>The offers that have an icon on the map, the most important first.</summary>
    public IReadOnlyList<SpecialOffer> OnMap { get; private set; } = [];

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    static bool HasBoughtToday => History.IsDepositor() && History.GetDaysWithoutPurchase() == 0;

    // Whether the player has played enough for an offer to open by itself. Players who have just arrived want to play first.
    bool HasPlayed
    {
        get
        {
            var (config, game) = (RemoteConfig.Current, GameController.Instance);
            var (won, lost) = game.SpinsInRow;
            var (wins, losses) = (config.RT_SALES_INR_C_WIN, config.RT_SALES_INR_C_LOST);
            // If the settings ask for wins in a row and for losses in a row, either is enough, because nobody can have both at once.
            return game.SpinsSinceStart > 0 && (Math.Max(wins, losses) <= 0 || (wins > 0 && won >= wins) || (losses > 0 && lost >= losses));
        }
    }

    /// <summary>Finds an offer, even if the player cannot get it now.</summary>
    public SpecialOffer? GetByKey(string id) => offers.GetValueOrDefault(id);

    /// <summary>The offers for a place that the player can get now, the most important first.</summary>
    public IEnumerable<SpecialOffer> GetOffers(SpecialOfferLocation location) =>
        offers.Values.Where(offer => offer.Location == location && offer.IsAvailable).OrderByDescending(offer => offer.Priority);

    /// <summary>
    /// The offers for a place that the player can get now and that the game can show, because it has a look and a window for them. The most important
    /// comes first.
    /// </summary>
    public IEnumerable<SpecialOffer> GetShownOffers(SpecialOfferLocation location) => GetOffers(location).Where(offer => FindLook(offer) != null);

    /// <summary>The pack of an offer that now sells this product of the shop for less. Null if there is none.</summary>
    public StoreSpecialOfferMiniPack? GetBankSpecialOffer(string productKey) => FindDiscount(GetOffers(SpecialOfferLocation.Bank), productKey);

    /// <summary>The pack of an offer, perhaps one on the map, that now sells this pack of the shop for less. Null if there is none.</summary>
    public StoreSpecialOfferMiniPack? GetPackDiscount(string productKey) => GetBankSpecialOffer(productKey) ?? FindDiscount(OnMap, productKey);

    /// <inheritdoc cref="SpecialOffer.DaysLeft"/>
    public int DaysLeft(IAPProduct product) =>
        offers.Values.FirstOrDefault(offer => offer.Packs.OfType<ISpecialOfferProduct>().Any(pack => pack.ProductKey == product.Key))?.DaysLeft ?? int.MaxValue;

    /// <summary>Opens the window of an offer. Returns false if the settings do not describe the offer, or if no feature has a window for it.</summary>
    public bool ShowSpecialOffer(SpecialOffer offer)
    {
        if (FindLook(offer) is not { } look || UIMainController.Instance.LoadWindow(look.popupName) is not { } window)
            return false;
        (window as UIBaseSpecialOfferPopup)?.SetData(offer, look);
        window.OpenWindow();
        openedCount++;
        Preferences.SetInt(NextOpeningKey, DateTimeUtils.GetCurrentTime() + RemoteConfig.Current.RT_SALES_INR_SEC);
        History.AddOfferView(offer.Id, offer.OfferVersion);
        return true;
    }

    /// <summary>Reads the game server's list. If this build cannot read an offer, that offer and all after it are ignored.</summary>
    public void Add(OfferList answer)
    {
        try
        {
            foreach (var json in answer.list)
            {
                var offer = SpecialOffer.Read(json, answer.segments);
                offers.Add(offer.Id, offer);
            }
        }
        catch (Exception e)
        {
            App.Log.Warn($"Of the game server's offers, only the first {offers.Count} can be read: {e.Message}");
        }
        // Leaves out the products of offers whose window no feature has. These products are not for sale at all, not even through the store's own pages.
        IapController.Instance.AddOfferProducts(
            offers
                .Values.Where(offer => SpecialOfferSO.Of(offer) == null || FindLook(offer) != null)
                .SelectMany(offer => offer.Packs)
                .OfType<ISpecialOfferProduct>()
        );
        UpdateMapIcons();
    }

    protected override void OnStart()
    {
        IapController.Instance.ProductPurchased += _ => UpdateMapIcons();
        Run(AskServer());
        Run(AdvertiseOffers());
    }

    static StoreSpecialOfferMiniPack? FindDiscount(IEnumerable<SpecialOffer> offers, string productKey) =>
        offers
            .SelectMany(offer => offer.Packs)
            .OfType<StoreSpecialOfferMiniPack>()
            .FirstOrDefault(pack => pack.PreviousProductKey == productKey && !pack.IsSoldOut);

    /// <summary>Returns the look of an offer. Null if the settings do not describe it, or if no feature has the window for it.</summary>
    static SpecialOfferSO? FindLook(SpecialOffer offer) => SpecialOfferSO.Of(offer) is { } look && App.Templates.Has(look.popupName) ? look : null;

    IEnumerator<Wait> AskServer()
    {
        var settings = ResourceManager.GetGeneralSettings();
        // Waits for the server's address, because a server that runs inside this program may start only after the map is loaded.
        yield return Wait.Until(() => settings.GetBaseURL() != "");
        var body = new JsonObject { ["platform"] = AppUtils.GetPlatformType(), ["gameversion"] = settings.MajorBundleVersionInt };
        while (true)
        {
            var request = GameServerAPI.Post<OfferList>("offers.list", body);
            yield return Wait.For(request);
            if (request.Answer!.data is { } answer)
            {
                Add(answer);
                yield break;
            }
            yield return Wait.RealSeconds(RetrySeconds);
        }
    }

    IEnumerator<Wait> AdvertiseOffers()
    {
        while (true)
        {
            History.StartTravellerVisit();
            UpdateMapIcons();
            quietSeconds = UIGameWindow.MayInterruptNow ? quietSeconds + 1 : 0;
            if (
                openedCount < RemoteConfig.Current.RT_SALES_POP_MAX
                && HasPlayed
                && quietSeconds >= MinQuietSeconds
                && History.GetSecondsFromFirstLaunch() >= NewcomerSeconds
                && DateTimeUtils.GetCurrentTime() >= Preferences.GetInt(NextOpeningKey)
                && !HasBoughtToday
                && OnMap.FirstOrDefault(offer => offer.IsPayable && !History.IsOfferViewedToday(offer.Id, offer.OfferVersion)) is { } news
            )
                ShowSpecialOffer(news);
            yield return Wait.Seconds(1);
        }
    }

    // Updates the offers on the map and their icons.
    void UpdateMapIcons()
    {
        (bool before, soldForMoney) = (soldForMoney, ShopFeature.SellsForMoney);
        // Connects to the store now, because the game server may allow sales for money only after the game has started.
        if (soldForMoney && !before)
            IapController.Instance.TryInitializePaymentSystem();
        bool isOn = soldForMoney && RemoteConfig.Current.RT_SPECIALOFFER_ON >= 0;
        SpecialOffer[] best = isOn ? [.. mapLocations.Select(FindBestOffer).OfType<SpecialOffer>()] : [];
        if (best.SequenceEqual(OnMap) && hud == UIGameWindow.Instance)
            return;
        (OnMap, hud) = (best, UIGameWindow.Instance);
        foreach (var icon in icons)
            icon.Destroy();
        icons.Clear();
        // Each new icon is placed above the others, so the most important one comes last.
        if (hud != null)
            foreach (var offer in best.Reverse())
                ShowIcon(hud, offer);
    }

    SpecialOffer? FindBestOffer(SpecialOfferLocation location)
    {
        // Leaves out offers that the player cannot pay for before the offers end.
        SpecialOffer[] shown = [.. GetShownOffers(location).Where(offer => offer.IsPayableInTime)];
        int bestCount = shown.TakeWhile(offer => offer.Priority == shown[0].Priority).Count();
        // The traveller, who visits the fair (the map) for a day, has another offer at each visit. Other offers stay the same until the game ends.
        return bestCount > 0 ? shown[(location == SpecialOfferLocation.TravelDeal ? History._tdLocation : randomChoice) % bestCount] : null;
    }

    void ShowIcon(UIGameWindow hud, SpecialOffer offer)
    {
        var look = FindLook(offer)!;
        var icon = new MapIcon(look.icon, look.iconTextKey ?? "HUD.Icon.Offer")
        {
            Name = $"Offer {offer.Id}",
            OpenWindow = () => ShowSpecialOffer(offer),
            SecondsLeft = () => offer.SecondsLeft,
            // The icon is hidden until the player has tried the slot machine, because nobody buys anything for the machine before that.
            ShouldShow = () => GameController.Instance.GetSpinCount() > 0,
        };
        if (offer.Percent > 0)
            icon.Add(
                new Burst($"−{offer.Percent}%", BurstSide)
                {
                    Anchor = Anchor.TopRight,
                    X = -4,
                    Y = -32,
                }
            );
        hud.Icons.AddTemporary(icon);
        icons.Add(icon);
    }
}
