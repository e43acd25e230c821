using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop;

/// <summary>What can be bought.</summary>
public sealed class ShopFeature : Feature
{
    /// <summary>Whether anything is sold for money in this build.</summary>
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

    // When he can buy some carrots.
    public override TooltipData[] Tooltips =>
        [new BubbleTooltip("Tooltip.Shop", "HUD.Icon.Shop", game => game.GetCoins() >= ResourceManager.GetSettings<ShopSettings>().items[0].Price)];

    public override SceneObject[] AtBooth => [new FairOrnaments()];

    public override string[] Pictures => ["shop", "offers"];

    public override void Register()
    {
        foreach (var goods in (Goods[])[Goods.Carrots, Goods.Hearts]) UIReceiveCurrencyPopup.Places.Bring(goods, () => UIMainController.Open<UIBankShopPopup>());
        UIReceiveCurrencyPopup.Places.Bring(Goods.Coins, UIBankShopPopup.OpenAtCoins);
    }

    // What was paid for in an earlier run comes with the answer.
    public override void Arrive()
    {
        IapController.Instance!.TryInitializePaymentSystem();
        IapController.Instance.SellPromoted();
    }
}
