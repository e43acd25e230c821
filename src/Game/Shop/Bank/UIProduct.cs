using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Coins for money, with their price, which buys them. When an offer has them for less, the row says how much less and how long.</summary>
sealed class UIProduct : KitRow
{
    readonly IAPProduct product;
    StoreSpecialOfferMiniPack? offer;

    public UIProduct(IAPProduct product) : base(PopupPanel.ContentWidth, ShopItemRow.RowHeight)
    {
        (this.product, Gap) = (product, ShopItemRow.PartsGap);
        Show();
    }

    protected override void OnUpdate()
    {
        if (offer?.Offer.SecondsLeft == 0) Show();
    }

    void Show()
    {
        DestroyChildren();
        offer = OfferFor(product);
        var picture = product.CreatePicture(ShopItemRow.PictureSide);
        var words = new Column(4)
        {
            Width = ShopItemRow.NameWidth, Align = Anchor.Left,
            Children = [new Caption(() => Language.Number(product.CoinsReward), Styles.Gold) { Width = ShopItemRow.NameWidth, Align = Anchor.Left }],
        };
        var buy = new KitSmallButton(ButtonColour.Green, "", ShopItemRow.PriceWidth) { Name = product.Key, WhenClicked = Buy };
        buy.Word.Say(() => offer?.PriceText ?? product.GetPrice());
        if (offer != null)
        {
            picture.Add(new Burst($"−{offer.Percent}%", 84) { Anchor = Anchor.TopLeft, X = 8, Y = -16 });
            words.Add(new Caption(() => Language.Get("Shop.Instead", offer.OldPriceText), Styles.Small));
            if (offer.Offer.SecondsLeft != null) words.Add(new Caption("", Styles.Small) { Components = [new Countdown(() => offer.Offer.SecondsLeft)] });
        }
        else if (Praise() is { } praise) words.Add(new Caption(praise, Styles.Small));
        Add(picture, words, new Space(), buy);
    }

    void Buy()
    {
        if (offer != null) offer.Use();
        else IapController.Instance!.BuyProductID(product);
    }

    // Only what is true.
    string? Praise()
    {
        if (product.Key == StoreProductsData.Current.bearsFavourite) return "Shop.Favourite";
        return product == IapController.Instance!.ProductsStorage.BankProducts.MaxBy(other => other.CoinsReward / ((float?)OfferFor(other)?.Price ?? other.PriceUSD)) ? "Shop.BestValue" : null;
    }

    static StoreSpecialOfferMiniPack? OfferFor(IAPProduct product) => SpecialOffersController.Instance!.GetBankSpecialOffer(product.Key);
}
