using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>What a phone's store slides up over the game: what is bought, for how much, and here also that no money is taken.</summary>
public sealed class UIStoreSheet : UIPopupWindow
{
    readonly Row goods = new(30);
    readonly Caption price = new("", Styles.Gold);

    protected internal override bool IsCover => true;

    /// <param name="note">The product, as it was written on the purchase.</param>
    public static void Ask(StoreProduct sold, string note, Action<bool> answer)
    {
        var product = FieldJson.Read<IAPProduct>(note);
        product.MobileProductData = sold;
        // The wait goes on when he has decided.
        var wait = UIMainController.Window<UIWaitBackground>();
        wait.CloseWindow();
        UIMainController.Window<UIStoreSheet>().Open(product, buys =>
        {
            if (buys) wait.OpenWindow();
            answer(buys);
        });
    }

    protected internal override void Layout() => Show(new PopupPanel("Store.Title")
    {
        Children =
        [
            goods, price, PopupPanel.Paragraph("Store.NoMoney"),
            new KitButton(ButtonColour.Green, "Store.Buy") { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
        ],
    });

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Denied);

    void Open(IAPProduct product, Action<bool> answer)
    {
        goods.DestroyChildren();
        foreach (var gift in product.RewardsList) goods.Add(new GoodsIcon(gift.Goods, gift.Count));
        price.Say(product.GetPrice);
        OpenPopup(result => answer(result.CallbackType == PopupCallbackType.Accepted));
    }
}
