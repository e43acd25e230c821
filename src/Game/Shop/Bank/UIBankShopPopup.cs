using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Bank;

/// <summary>
/// The shop, with a bear as its shopkeeper. It sells goods for coins, the deals of the day, ornaments for the player's fair, and coins for money.
/// </summary>
public sealed class UIBankShopPopup : UIPopupWindow
{
    /// <summary>Seconds from the appearance of one row to the next.</summary>
    const float RowDelay = .15f;

    /// <summary>Seconds that each row takes to grow to its full size.</summary>
    const float GrowSeconds = .2f;

    /// <summary>Seconds until a store that does not answer is asked again.</summary>
    const float StoreRetrySeconds = 2;

    /// <summary>How many rows are shown where the shop sells for money, until the player asks for more.</summary>
    const int FirstRows = 4;

    /// <summary>How many of the <see cref="FirstRows"/> are for offers: packs or, if the shop shows banners, the banners and one pack.</summary>
    const int FirstPacks = 2;

    const float PanelY = -222,
        ListHeight = 846,
        TabWidth = 184,
        FootHeight = 76,
        AwningY = 376,
        PostX = 372,
        PostY = 180,
        SignY = 414,
        BearY = -76;

    /// <summary>Locations whose offers have a banner in the shop, although they have no icon on the map.</summary>
    static readonly SpecialOfferLocation[] shopLocations = [SpecialOfferLocation.BattlePass, SpecialOfferLocation.DefaultOrNoLives];

    readonly KitList list = new(PopupPanel.ContentWidth, ListHeight);
    readonly KitTabs tabs = new(TabWidth);
    readonly KitTab goodsTab,
        dealsTab,
        fairTab,
        coinsTab;
    readonly Row foot = new(14) { Height = FootHeight };
    readonly FairCharacter shopkeeper = new("bear", "idle", "wave");

    /// <summary>
    /// The tab where the player wanted to buy something before they had to get coins for it. Null if they came from elsewhere, such as the wheel or an offer, which
    /// they see again when the shop closes.
    /// </summary>
    KitTab? tabBeforeCoins;

    public UIBankShopPopup()
    {
        (goodsTab, dealsTab, fairTab, coinsTab) = (tabs.Add("Shop.Goods"), tabs.Add("Shop.Deals"), tabs.Add("Shop.Fair"), tabs.Add("Shop.Coins"));
        goodsTab.IsOn = true;
    }

    static DailyDealsController Deals => DailyDealsController.Instance;

    static IapController Store => IapController.Instance;

    /// <summary>Opens the shop where it sells coins for money. If nothing is sold for money, tells the player how to win coins instead.</summary>
    /// <param name="visit">For analytics. Null if the player has come through the HUD, or if the shop is open already.</param>
    public static void OpenAtCoins(ShopVisit? visit = null)
    {
        if (!ShopFeature.SellsForMoney)
        {
            UIReceiveCurrencyPopup.Tell(SoftCurrencyType.Coins);
            return;
        }
        var shop = UIMainController.Window<UIBankShopPopup>();
        var tab = shop.IsWindowVisible() ? shop.tabs.Children.Cast<KitTab>().FirstOrDefault(tab => tab.IsOn && tab != shop.coinsTab) : null;
        shop.OpenAt(shop.coinsTab, visit);
        // Set last, because a change of the tab clears it.
        shop.tabBeforeCoins = tab;
    }

    /// <summary>Opens the shop at the goods that it sells every day. The daily deals may have no hearts.</summary>
    public static void OpenAtGoods()
    {
        var shop = UIMainController.Window<UIBankShopPopup>();
        shop.OpenAt(shop.goodsTab);
    }

    /// <summary>Opens the shop at the daily deals, where players find what is free.</summary>
    public static void OpenAtDeals()
    {
        var shop = UIMainController.Window<UIBankShopPopup>();
        shop.OpenAt(shop.dealsTab);
    }

    // Opens the daily deals if there is a free box today, or if the player cannot pay for any of the carrots that are always on sale: one of the deals brings
    // carrots for very few coins.
    public override void OpenWindow() => OpenAt(Deals.HasFreeBox || !ShopFeature.CanPayForCarrots ? dealsTab : goodsTab);

    public override void CloseWindow()
    {
        base.CloseWindow();
        // What the player buys elsewhere later has nothing to do with this visit.
        Store.CurrentVisit = new();
    }

    // Called at the start of the game, when windows are rendered in advance behind the loading window. Shows a row of each kind, because the first row
    // of a kind takes long to render.
    public override void ShowWindowImmediately()
    {
        base.ShowWindowImmediately();
        ShowItems();
        foreach (var row in Deals.Deals.Select(Row).Append(new ShopActRow()).Concat(Store.ProductsStorage.BankProducts.Take(1).Select(Row)))
            list.Rows.Add(row);
    }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("HUD.Icon.Shop")
        {
            Y = PanelY,
            Gap = 16,
            Padding = new(80, 70, 80, 66),
            Children = [list, foot],
        };
        // The stall is drawn behind the panel, and the shop's sign in front of the awning.
        panel.Frame.Insert(
            0,
            new SceneObject("Stall")
            {
                Anchor = Anchor.Top,
                Children =
                [
                    new Image("shop/post") { X = -PostX, Y = PostY },
                    new Image("shop/post") { X = PostX, Y = PostY },
                    new Skeleton("bear") { Y = BearY, Components = [shopkeeper] },
                    new Image("shop/awning") { Y = AwningY },
                ],
            }
        );
        panel.Ribbon.Y = SignY;
        panel.Frame.Add(tabs);
        Show(panel, showsCounters: true);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        foreach (var tab in tabs.Children.Cast<KitTab>())
            tab.Changed += isOn =>
            {
                if (isOn)
                    ShowItems();
            };
        var (offers, store) = (Deals, Store);
        offers.DayChanged += OnDayChanged;
        store.ProductPurchased += OnPurchase;
        WhenDestroyed(() =>
        {
            offers.DayChanged -= OnDayChanged;
            store.ProductPurchased -= OnPurchase;
        });
    }

    // Returns a text that tells the player how much to spend so that no act (a short show in place of an ad) interrupts them any more. If they have
    // already done so, the text thanks them. Empty if no product is expensive enough.
    static string GetNoActsText()
    {
        if (StorageController.Part<IAPData>().IAPHistory.IsDepositor())
            return Language.Get("Shop.Thanks");
        var enough = Store.ProductsStorage.BankProducts.FirstOrDefault(product => IAPHistory.MakesDepositor(product.PriceUSD));
        return enough == null ? "" : Language.Get("Shop.NoActs", enough.GetPrice());
    }

    void OpenAt(KitTab tab, ShopVisit? visit = null)
    {
        if (!IsWindowVisible())
            Store.CurrentVisit = (visit ?? new()) with { OpenedAt = App.Clock.RealNow };
        base.OpenWindow();
        // The player may not have come through the shop's icon, but through a counter.
        TooltipsController.MarkAsKnown(ShopFeature.Icon);
        AudioManager.PlayDefaultUISound(AudioClipType.Shop);
        if (tab.IsOn)
            ShowItems();
        else
            tab.IsOn = true;
    }

    void OnDayChanged()
    {
        if (dealsTab.IsOn)
            ShowItems();
    }

    // Returns to the tab where the player lacked the coins that they have now bought. After any other purchase, closes the shop, because the purchased goods are
    // shown on the map.
    void OnPurchase(IAPProduct product)
    {
        if (tabBeforeCoins != null && product.CoinsReward > 0)
            tabBeforeCoins.IsOn = true;
        else
            CloseWindow();
    }

    void ShowItems()
    {
        if (!IsWindowVisible())
            return;
        StopRoutines();
        tabBeforeCoins = null;
        list.Rows.DestroyChildren();
        foot.DestroyChildren();
        if (fairTab.IsOn)
            foot.Add(new Caption("Shop.ForGood", Styles.Body with { Size = 34 }));
        else if (dealsTab.IsOn)
            foot.Add(new EndsIn(() => Deals.SecondsLeft, "Shop.NextIn"));
        Run(coinsTab.IsOn ? ShowProducts() : ShowRows(CreateItemRows()));
    }

    // Returns the rows of the open tab, which sells for coins.
    IEnumerable<SceneObject> CreateItemRows()
    {
        if (goodsTab.IsOn)
            return ResourceManager.GetSettings<ShopSettings>().items.Select(Row);
        return fairTab.IsOn ? Deals.VisibleOrnaments.Select(Row) : Deals.Deals.Select(Row).Append(new ShopActRow());
    }

    SceneObject Row(ShopItem item) => new ShopItemRow(item, shopkeeper.Act);

    static SceneObject Row(IAPProduct product) => new UIProduct(product);

    SceneObject Row(SpecialOfferMiniPack pack) => new UISpecialOfferElement(pack, CloseWindow, isInOtherWindow: true);

    IEnumerator<Wait> ShowProducts()
    {
        if (!Store.TryInitializePaymentSystem())
        {
            var message = IapController.UnavailableMessage;
            list.Rows.Add(new SceneObject { Height = 200 }, new KitIcon(message.Icon, 200), PopupPanel.Paragraph(message.TextKey));
            while (!Store.TryInitializePaymentSystem())
                yield return Wait.Seconds(StoreRetrySeconds);
            list.Rows.DestroyChildren();
        }
        if (AdvertisementManager.HasInterludes && GetNoActsText() != "")
            foot.Add(
                new KitIcon("icons/no-ads", 54),
                new Caption(GetNoActsText, Styles.Body with { Size = 34 })
                {
                    Width = 640,
                    Wrap = true,
                    Align = Anchor.Left,
                }
            );
        var offers = SpecialOffersController.Instance;
        SpecialOffer[] banners = [.. offers.OnMap.Concat(shopLocations.SelectMany(offers.GetShownOffers)).Where(offer => offer.IsPayable)];
        if (banners.Length > 0)
            yield return Wait.For(Run(ShowRows([new OfferBanners(banners)])));
        int firstPacks = banners.Length > 0 ? 1 : FirstPacks,
            firstProducts = FirstRows - FirstPacks;
        var packs = offers
            .GetOffers(SpecialOfferLocation.BankBoosters)
            .SelectMany(offer => offer.Packs)
            .Select(pack => offers.GetPackDiscount(pack.HistoryKey) ?? pack)
            .ToList();
        var products = Store.ProductsStorage.BankProducts.Where(product => product.IsProductInitialized).ToList();
        yield return Wait.For(Run(ShowRows(packs.Take(firstPacks).Select(Row).Concat(products.Take(firstProducts).Select(Row)))));
        if (packs.Count <= firstPacks && products.Count <= firstProducts)
            yield break;

        var more = new KitSmallButton(ButtonColour.Blue, "Shop.More", 300);
        bool isAsked = false;
        more.Clicked += () => isAsked = true;
        yield return Wait.For(Run(ShowRows([more])));
        yield return Wait.Until(() => isAsked);
        Store.CurrentVisit.HasAskedForMore = true;
        more.Destroy();
        Run(ShowRows(packs.Skip(firstPacks).Select(Row).Concat(products.Skip(firstProducts).Select(Row))));
    }

    IEnumerator<Wait> ShowRows(IEnumerable<SceneObject> rows)
    {
        foreach (var row in rows)
        {
            list.Rows.Add(row).ScaleFrom(0, GrowSeconds).Ease(Ease.OutQuad);
            yield return Wait.Seconds(RowDelay);
        }
    }
}
