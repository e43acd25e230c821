using Hopreel.Game.Ads;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Offers;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>
/// The payment window of the built-in store, which slides up like that of a phone's store. Shows the product, its price, and how much money the
/// player has.
/// </summary>
public sealed class UIStoreSheet : UIPopupWindow
{
    const float SheetWidth = 1040,
        ContentWidth = 840,
        BelowEdge = 70,
        PictureSide = 240,
        GoodsWidth = 330,
        SuggestionHeight = 158,
        SuggestionPictureSide = 116,
        SuggestionTextWidth = 330;

    /// <summary>Seconds that the stamp is visible before the window closes.</summary>
    const float StampSeconds = .55f;

    readonly Caption title = new("", Styles.Body with { Size = 52, Weight = FontWeight.Black });
    readonly SceneObject picture = new("Picture") { Width = PictureSide, Height = PictureSide };
    readonly Column goods = new(14);
    readonly Caption price = new("", Styles.Title);
    readonly Caption purse = new("", Styles.Body with { Size = 36 }) { Width = ContentWidth, Wrap = true };
    readonly SceneObject suggestion = new("Suggestion") { Width = ContentWidth, Height = SuggestionHeight };
    readonly Stamp stamp = new("shop/stamp")
    {
        Width = 220,
        Height = 220,
        Rotation = -12,
        Y = 14,
        Active = false,
    };
    readonly Row buttons = new(36);
    readonly KitButton buy = new(ButtonColour.Green, "Store.Buy", 440);

    protected internal override bool IsCover => true;

    /// <param name="note">The product as JSON, as the game has stored it with the purchase.</param>
    public static void Ask(StoreProduct sold, string note, Purse funds, Action<bool> answer)
    {
        var product = FieldJson.Read<IAPProduct>(note);
        product.MobileProductData = sold;
        // Closes the window that blocks the game during a purchase, because the player has to decide first. That window opens again if they buy.
        var wait = UIMainController.Window<UIWaitBackground>();
        wait.CloseWindow();
        var sheet = UIMainController.Window<UIStoreSheet>();
        sheet.Open(product, funds, buys =>
        {
            if (buys)
                wait.OpenWindow();
            answer(buys);
        });
    }

    protected internal override void Layout()
    {
        var dusk = Add(new WindowBackdrop());
        dusk.Tapped += TryCloseWindowByEscapeButton;
        price.Add(stamp);
        buttons.Add(new KitButton(ButtonColour.Blue, "Store.NotNow", 360) { WhenClicked = TryCloseWindowByEscapeButton }, buy);
        buy.Clicked += () => Run(Pay());
        var sheet = Add(
            new Column(30)
            {
                Name = "Sheet",
                Anchor = Anchor.Bottom,
                Pivot = new(.5f, 0),
                Width = SheetWidth,
                Padding = new(0, 84, 0, 50),
                Children =
                [
                    new Image("kit/panel-popup")
                    {
                        Anchor = Anchor.Fill,
                        Y = -BelowEdge / 2,
                        Height = BelowEdge,
                        Touchable = true,
                        Components = [new LayoutElement { Ignore = true }],
                    },
                    title,
                    new Row(50) { Children = [picture, goods] },
                    new Row { Width = ContentWidth, Children = [new Caption("Store.Price", Styles.Body with { Size = 46 }), new Spacer(), price] },
                    purse,
                    suggestion,
                    buttons,
                ],
            }
        );
        WindowAnimation = new UISheetWindowAnimation(sheet, dusk);
    }

    // An offer may sell the product for less, as the shop also shows.
    static IAPProduct FindCheapest(IAPProduct product) => SpecialOffersController.Instance.GetBankSpecialOffer(product.Key)?.Product ?? product;

    void Open(IAPProduct product, Purse funds, Action<bool> answer)
    {
        // A product of the shop keeps its name and picture when an offer sells it for less.
        var known = IapController.Instance.ProductsStorage.BankProducts.FirstOrDefault(sold => FindCheapest(sold).Key == product.Key) ?? product;
        // Hides the title for products of other offers, because they have no name. The player sees only their goods.
        string name = $"Store.{known.Key}";
        title.Active = Language.Has(name);
        if (title.Active)
            title.Key = name;
        picture.DestroyChildren();
        picture.Add(known.CreatePicture(PictureSide));
        goods.DestroyChildren();
        foreach (var gift in product.RewardsList)
            goods.Add(new KitPill(gift.Goods.Icon, GoodsWidth)).Number.Text = gift.Goods.FormatAmount(gift.Count);
        // A season pass on its own has no amount, and the picture shows it already.
        goods.Active = product.RewardsList.Any(gift => gift.Goods != Goods.SeasonPass);
        price.SetText(product.GetPrice);
        int days = funds.DaysUntil(product.Price);
        bool isEnough = days == 0,
            comesTooLate = days > SpecialOffersController.Instance.DaysLeft(product);
        var instead = isEnough ? null : Suggest(funds.Balance);
        purse.SetText(() =>
            instead == null ? Language.Get("Store.Purse", Money(funds.Balance), Money(funds.PocketMoney.aDay), Money(funds.PocketMoney.most))
            : comesTooLate ? Language.Get("Store.TooLate", Money(funds.Balance), Money(funds.PocketMoney.aDay))
            : Language.Get("Store.TooDear", Money(funds.Balance), Money(funds.PocketMoney.aDay), Language.GetPluralized("Countdown.days", days))
        );
        suggestion.DestroyChildren();
        suggestion.Active = instead != null;
        if (instead != null)
            suggestion.Add(instead);
        (stamp.Active, buttons.Interactable, buy.Interactable) = (false, true, isEnough);
        PreventWindowEscape(false);
        OpenPopup(result => answer(result.CallbackType == PopupCallbackType.Accepted));

        string Money(decimal amount) => Language.FormatPrice(amount, product.Currency);
    }

    /// <summary>
    /// Suggests what the player can get instead: the most expensive product of the shop that they can pay for or, if there is none, an act (a short show in
    /// place of an ad) and its gift. Null if the shop has no act for this player now.
    /// </summary>
    KitRow? Suggest(decimal left)
    {
        var store = IapController.Instance;
        var payable = store.ProductsStorage.BankProducts.Where(product =>
            product is { IsProductInitialized: true, IsOwned: false } && FindCheapest(product).Price <= left
        );
        return payable.MaxBy(product => product.Price) is { } best
                ? Row(best.CreatePicture(SuggestionPictureSide), $"Store.{best.Key}", FindCheapest(best).GetPrice, () => store.BuyProductID(FindCheapest(best)))
            : AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnBankShop) == 0
                ? Row(new KitIcon("icons/ads", SuggestionPictureSide), "Shop.Act", () => Language.Get("Offer.Look"), UIBankShopPopup.OpenAtDeals)
            : null;

        KitRow Row(SceneObject picture, string textKey, Func<string> word, Action go)
        {
            var button = new KitSmallButton(ButtonColour.Green, "", 240) { Name = "Store.Instead" };
            button.Word.SetText(word);
            button.Clicked += () =>
            {
                CloseWindow(PopupCallbackType.Denied);
                go();
            };
            return new(ContentWidth, SuggestionHeight)
            {
                Children =
                [
                    picture,
                    new Caption(textKey)
                    {
                        Width = SuggestionTextWidth,
                        Wrap = true,
                        Align = Anchor.Left,
                    },
                    new Spacer(),
                    button,
                ],
            };
        }
    }

    IEnumerator<Wait> Pay()
    {
        PreventWindowEscape(true);
        buttons.Interactable = false;
        yield return Wait.For(stamp.ComeDown());
        yield return Wait.Seconds(StampSeconds);
        CloseWindow(PopupCallbackType.Accepted);
    }
}
