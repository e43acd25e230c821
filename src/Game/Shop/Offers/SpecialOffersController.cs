using System.Text.Json.Nodes;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>
/// Asks the game server what is on offer, and knows what of it the player can have now. The best offer of each kind has an icon on the
/// map, and once in a visit one opens by itself.
/// </summary>
public sealed class SpecialOffersController : SceneSingleton<SpecialOffersController>
{
    /// <summary>Seconds until the server is asked again.</summary>
    const float AskAgainAfter = 60;

    /// <summary>Its star stays clear of the word of the icon above.</summary>
    const float BurstSide = 92;

    /// <summary>Seconds that nothing has been open on the map before an offer opens by itself, and that a newcomer has for himself.</summary>
    const int QuietSeconds = 6, NewcomerSeconds = 900;

    /// <summary>The preference that says from when on one may open by itself again.</summary>
    const string NextOpeningKey = "salepoplast";

    static readonly SpecialOfferLocation[] onMap =
        [SpecialOfferLocation.Discount, SpecialOfferLocation.TravelDeal, SpecialOfferLocation.TeamGift];

    readonly Dictionary<string, SpecialOffer> offers = [];
    readonly List<MapIcon> icons = [];

    /// <summary>Which of several equal offers it is in this visit.</summary>
    readonly int lot = App.Random.Range(0, int.MaxValue);

    UIGameWindow? hud;
    int seen, quietFor;
    bool wasOpen = ShopFeature.IsOpen;

    /// <summary>What the map tells of, the most important first.</summary>
    public IReadOnlyList<SpecialOffer> OnMap { get; private set; } = [];

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    static bool HasBoughtToday => History.IsDepositor() && History.GetDaysWithoutPurchase() == 0;

    // Who has just come wants to play.
    bool HasPlayed
    {
        get
        {
            var (config, game) = (RemoteConfig.Current, GameController.Instance!);
            var (won, lost) = game.SpinsInRow;
            var (wins, losses) = (config.RT_SALES_INR_C_WIN, config.RT_SALES_INR_C_LOST);
            // Where both are asked for, either will do: nobody has just won and lost.
            return game.SpinsOfVisit > 0 && (Math.Max(wins, losses) <= 0 || (wins > 0 && won >= wins) || (losses > 0 && lost >= losses));
        }
    }

    /// <summary>Also one that the player cannot have now.</summary>
    public SpecialOffer? GetByKey(string id) => offers.GetValueOrDefault(id);

    /// <summary>What the player can have there now, the most important first.</summary>
    public IEnumerable<SpecialOffer> GetOffers(SpecialOfferLocation location) =>
        offers.Values.Where(offer => offer.Location == location && offer.IsAvailable).OrderByDescending(offer => offer.Priority);

    /// <summary>Those of them that have a look, and a window that shows it.</summary>
    public IEnumerable<SpecialOffer> GetShownOffers(SpecialOfferLocation location) => GetOffers(location).Where(offer => LookOf(offer) != null);

    /// <summary>What sells that product of the stall for less now.</summary>
    public StoreSpecialOfferMiniPack? GetBankSpecialOffer(string productKey) =>
        GetOffers(SpecialOfferLocation.Bank).SelectMany(offer => offer.Packs).OfType<StoreSpecialOfferMiniPack>()
            .FirstOrDefault(pack => pack.PreviousProductKey == productKey);

    /// <inheritdoc cref="SpecialOffer.DaysToCome"/>
    public int DaysToCome(IAPProduct product) =>
        offers.Values.FirstOrDefault(offer => offer.Packs.OfType<ISpecialOfferProduct>().Any(pack => pack.ProductKey == product.Key))?.DaysToCome ?? int.MaxValue;

    /// <summary>Opens the offer's window. False as long as no feature has one for it.</summary>
    public bool ShowSpecialOffer(SpecialOffer offer)
    {
        if (LookOf(offer) is not { } look || UIMainController.Instance.LoadWindow(look.popupName) is not { } window) return false;
        (window as UIBaseSpecialOfferPopup)?.SetData(offer, look);
        window.OpenWindow();
        seen++;
        Preferences.SetInt(NextOpeningKey, DateTimeUtils.GetCurrentTime() + RemoteConfig.Current.RT_SALES_INR_SEC);
        History.AddOfferView(offer.Id, offer.OfferVersion);
        return true;
    }

    /// <summary>The list has come. It ends for this build where it does not understand an offer.</summary>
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
        catch (Exception e) { App.Log.Warn($"of what is on offer, the game understands the first {offers.Count}: {e.Message}"); }
        // What belongs into a window that no feature brings yet is not for sale, however the player has heard of it.
        IapController.Instance!.AddOfferProducts(
            offers.Values.Where(offer => SpecialOfferSO.Of(offer) == null || LookOf(offer) != null).SelectMany(offer => offer.Packs).OfType<ISpecialOfferProduct>());
        Look();
    }

    protected override void OnStart()
    {
        History.MeetTraveller();
        IapController.Instance!.ProductPurchased += _ => Look();
        Run(AskServer());
        Run(LookOut());
    }

    /// <summary>Null for what nobody has drawn, or brings a window for.</summary>
    static SpecialOfferSO? LookOf(SpecialOffer offer) => SpecialOfferSO.Of(offer) is { } look && App.Templates.Has(look.popupName) ? look : null;

    IEnumerator<Wait> AskServer()
    {
        var settings = ResourceManager.GetGeneralSettings();
        // The program's own server may come after the map.
        yield return Wait.Until(() => settings.GetBaseURL() != "");
        var body = new JsonObject { ["platform"] = AppUtils.GetPlatformType(), ["gameversion"] = settings.MajorBundleVersionInt };
        while (true)
        {
            var question = GameServerAPI.Post<OfferList>("offers.list", body);
            yield return Wait.For(question);
            if (question.Answer!.data is { } answer)
            {
                Add(answer);
                yield break;
            }
            yield return Wait.RealSeconds(AskAgainAfter);
        }
    }

    IEnumerator<Wait> LookOut()
    {
        while (true)
        {
            Look();
            quietFor = UIGameWindow.MayTellNow ? quietFor + 1 : 0;
            if (seen < RemoteConfig.Current.RT_SALES_POP_MAX && HasPlayed && quietFor >= QuietSeconds && History.GetSecondsFromFirstLaunch() >= NewcomerSeconds
                && DateTimeUtils.GetCurrentTime() >= Preferences.GetInt(NextOpeningKey) && !HasBoughtToday
                && OnMap.FirstOrDefault(offer => offer.IsPayable && !History.IsOfferViewedToday(offer.Id, offer.OfferVersion)) is { } news)
                ShowSpecialOffer(news);
            yield return Wait.Seconds(1);
        }
    }

    void Look()
    {
        (bool before, wasOpen) = (wasOpen, ShopFeature.IsOpen);
        // The game server may open the stall only after the player has come.
        if (wasOpen && !before) IapController.Instance!.TryInitializePaymentSystem();
        bool isOn = wasOpen && RemoteConfig.Current.RT_SPECIALOFFER_ON >= 0;
        SpecialOffer[] best = isOn ? [.. onMap.Select(BestOn).OfType<SpecialOffer>()] : [];
        if (best.SequenceEqual(OnMap) && hud == UIGameWindow.Instance) return;
        (OnMap, hud) = (best, UIGameWindow.Instance);
        foreach (var icon in icons) icon.Destroy();
        icons.Clear();
        // The newest icon hangs on top.
        if (hud != null) foreach (var offer in best.Reverse()) ShowIcon(hud, offer);
    }

    SpecialOffer? BestOn(SpecialOfferLocation location)
    {
        // What he can only look at until it is over stays out of his sight.
        SpecialOffer[] shown = [.. GetShownOffers(location).Where(offer => offer.IsInReach)];
        int equals = shown.TakeWhile(offer => offer.Priority == shown[0].Priority).Count();
        // Who travels brings something else each time.
        return equals > 0 ? shown[(location == SpecialOfferLocation.TravelDeal ? History._tdLocation : lot) % equals] : null;
    }

    void ShowIcon(UIGameWindow hud, SpecialOffer offer)
    {
        var look = LookOf(offer)!;
        var icon = new MapIcon(look.icon, look.iconTextKey)
        {
            Name = $"Offer {offer.Id}", Opens = () => ShowSpecialOffer(offer), SecondsLeft = () => offer.SecondsLeft,
            // Nobody buys what he has not tried.
            When = () => GameController.Instance!.GetSpinCount() > 0,
        };
        if (offer.Percent > 0) icon.Add(new Burst($"−{offer.Percent}%", BurstSide) { Anchor = Anchor.TopRight, X = -4, Y = -32 });
        hud.Icons.Show(icon);
        icons.Add(icon);
    }
}
