using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Bank;

/// <summary>A row of the shop that sells a product for money, usually coins. If an offer now sells it for less, the row shows that offer and its time left.</summary>
sealed class UIProduct : ShopRow
{
    const float GoodsSide = 76;

    /// <summary>Smaller, because the old price and the time left are below the goods.</summary>
    const float GoodsSideInOffer = 52;

    readonly IAPProduct product;
    KitSmallButton buy = null!;
    StoreSpecialOfferMiniPack? offer;

    public UIProduct(IAPProduct product)
    {
        this.product = product;
        Show();
    }

    bool IsPayable => offer?.IsPayable ?? IapController.Store.CanPay(product.Price);

    protected override void OnUpdate()
    {
        if (offer != OfferFor(product))
            Show();
        buy.IsPayable = IsPayable;
    }

    void Show()
    {
        offer = OfferFor(product);
        buy = new KitSmallButton(ButtonColour.Green, "", ButtonWidth) { Name = product.Key, WhenClicked = Buy };
        buy.Word.SetText(() => product.IsOwned ? Language.Get("Offer.Taken") : offer?.PriceText ?? product.GetPrice());
        buy.Interactable = !product.IsOwned;
        var sold = offer?.Product ?? product;
        SceneObject goods = sold.RewardsList.All(gift => gift.Goods == Goods.Coins)
            ? new Caption(() => Language.FormatNumber(sold.CoinsReward), Styles.Gold) { Width = NameWidth, Align = Anchor.Left }
            : UISpecialOfferElement.CreateGoodsRow(sold.RewardsList, offer == null ? GoodsSide : GoodsSideInOffer, NameWidth);
        var picture = product.CreatePicture(PictureSide);
        if (offer == null)
            Show(picture, percent: 0, buy, goods, GetRecommendation() is { } recommendation ? new Caption(recommendation, Styles.Small) : null);
        else
        {
            Show(
                picture,
                offer.Percent,
                buy,
                goods,
                offer.OldPriceText == "" ? null : new Caption(() => Language.Get("Shop.Instead", offer.OldPriceText), Styles.Small),
                CreateCountdown(() => offer.Offer.SecondsLeft)
            );
        }
    }

    void Buy()
    {
        if (offer != null)
            offer.Use();
        else
            IapController.Instance.BuyProductID(product);
    }

    // Returns the key of the text that calls the product the bear's favourite or the best value. Null if it is neither, or if the player cannot pay for it.
    string? GetRecommendation()
    {
        if (!IsPayable)
            return null;
        if (product.Key == StoreProductsData.Current.bearsFavourite)
            return "Shop.Favourite";
        var sold = IapController.Instance.ProductsStorage.BankProducts.Where(other => other.IsProductInitialized);
        return product == sold.MaxBy(other => GetCoinsPerDollar(OfferFor(other)?.Product ?? other)) ? "Shop.BestValue" : null;

        static float GetCoinsPerDollar(IAPProduct sold) => sold.CoinsReward / sold.PriceUSD;
    }

    static StoreSpecialOfferMiniPack? OfferFor(IAPProduct product) => SpecialOffersController.Instance.GetBankSpecialOffer(product.Key);
}
