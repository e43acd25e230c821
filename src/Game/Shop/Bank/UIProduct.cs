using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Coins for money, with their price, which buys them.</summary>
sealed class UIProduct : KitRow
{
    public UIProduct(IAPProduct product) : base(PopupPanel.ContentWidth, ShopItemRow.RowHeight)
    {
        var words = new Column(4)
        {
            Width = ShopItemRow.NameWidth, Align = Anchor.Left,
            Children = [new Caption(() => Language.Number(product.CoinsReward), Styles.Gold) { Width = ShopItemRow.NameWidth, Align = Anchor.Left }],
        };
        if (Praise(product) is { } praise) words.Add(new Caption(praise, Styles.Small));
        var buy = new KitSmallButton(ButtonColour.Green, "", ShopItemRow.PriceWidth) { Name = product.Key, WhenClicked = () => IapController.Instance!.BuyProductID(product) };
        buy.Word.Say(product.GetPrice);
        Children = [product.CreatePicture(ShopItemRow.PictureSide), words, new Space(), buy];
    }

    // Only what is true.
    static string? Praise(IAPProduct product)
    {
        if (product.Key == ResourceManager.GetSettings<StoreProductsData>().bearsFavourite) return "Shop.Favourite";
        return product == IapController.Instance!.ProductsStorage.BankProducts.MaxBy(other => other.CoinsReward / other.Price) ? "Shop.BestValue" : null;
    }
}
