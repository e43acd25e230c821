using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Bank;

/// <summary>A row of the shop that sells coins for money. If an offer sells them for less, the row shows by how much, and for how long.</summary>
sealed class UIProduct : ShopRow
{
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
        var coins = new Caption(() => Language.FormatNumber(product.CoinsReward), Styles.Gold) { Width = NameWidth, Align = Anchor.Left };
        var picture = product.CreatePicture(PictureSide);
        if (offer == null)
            Show(picture, percent: 0, buy, coins, GetRecommendation() is { } recommendation ? new Caption(recommendation, Styles.Small) : null);
        else
        {
            Show(
                picture,
                offer.Percent,
                buy,
                coins,
                new Caption(() => Language.Get("Shop.Instead", offer.OldPriceText), Styles.Small),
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
        return product == sold.MaxBy(other => other.CoinsReward / ((float?)OfferFor(other)?.Price ?? other.PriceUSD)) ? "Shop.BestValue" : null;
    }

    static StoreSpecialOfferMiniPack? OfferFor(IAPProduct product) => SpecialOffersController.Instance.GetBankSpecialOffer(product.Key);
}
