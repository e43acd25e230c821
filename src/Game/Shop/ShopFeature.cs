using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop;

/// <summary>The shop: goods for coins, coins for money, and special offers.</summary>
public sealed class ShopFeature : Feature
{
    /// <summary>Whether this game sells anything for money.</summary>
    public static bool IsOpen => ResourceManager.GetGeneralSettings().EnableBankShop;

    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIBankShopPopup>("BankShopPopup") with { OpensEarly = true }, WindowTemplate.Of<UIStoreSheet>("StoreSheet"),
        WindowTemplate.Of<UISpecialOfferPopup>("SpecialOfferPopup"), WindowTemplate.Of<UIGiftOfferPopup>("GiftOfferPopup"),
    ];

    public override SavePart[] Save => [SavePart.Of<IAPData>("iapData"), SavePart.Of<DailyDealsData>("dailyDealsData")];

    public override Action[] Managers => [DailyDealsController.Wake, IapController.Wake, SpecialOffersController.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/shop", "HUD.Icon.Shop")
        {
            Opens = () => UIMainController.Open<UIBankShopPopup>(), Waits = () => DailyDealsController.Instance!.HasGift ? 1 : 0, Importance = Importance.High,
        },
    ];

    // Shown when the player has enough coins for some carrots, the first item of the shop.
    public override TooltipData[] Tooltips =>
        [new BubbleTooltip("Tooltip.Shop", "HUD.Icon.Shop", game => game.GetCoins() >= ResourceManager.GetSettings<ShopSettings>().items[0].Price)];

    public override SceneObject[] AtBooth => [new FairOrnaments()];

    public override string[] Pictures => ["shop", "offers"];

    public override void Register()
    {
        foreach (var goods in (Goods[])[Goods.Carrots, Goods.Hearts]) UIReceiveCurrencyPopup.Places.Bring(goods, () => UIMainController.Open<UIBankShopPopup>());
        UIReceiveCurrencyPopup.Places.Bring(Goods.Coins, UIBankShopPopup.OpenAtCoins);
    }

    // Together with its prices, the store reports purchases that were paid for in an earlier run.
    public override void Arrive()
    {
        IapController.Instance!.TryInitializePaymentSystem();
        IapController.Instance.SellPromoted();
    }
}
