using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop;

/// <summary>The shop: goods for coins, coins for money, and special offers.</summary>
public sealed class ShopFeature : Feature
{
    public const string Icon = "HUD.Icon.Shop";

    /// <summary>Whether this game sells anything for money.</summary>
    public static bool SellsForMoney => ResourceManager.GetGeneralSettings().EnableBankShop;

    /// <summary>Whether the player has enough coins for carrots that are always for sale.</summary>
    public static bool CanPayForCarrots =>
        ResourceManager
            .GetSettings<ShopSettings>()
            .items.Exists(item => item.Price <= GameController.Instance.GetCoins() && item.pack.gifts.Exists(gift => gift.Goods == Goods.Carrots));

    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIBankShopPopup>("BankShopPopup") with
            {
                IsPreloaded = true,
            },
            WindowTemplate.Of<UIStoreSheet>("StoreSheet"),
            WindowTemplate.Of<UISpecialOfferPopup>("SpecialOfferPopup"),
            WindowTemplate.Of<UIGiftOfferPopup>("GiftOfferPopup"),
        ];

    public override SavePart[] SaveParts => [SavePart.Of<IAPData>("iapData"), SavePart.Of<DailyDealsData>("dailyDealsData")];

    public override Action[] Managers => [DailyDealsController.EnsureCreated, IapController.EnsureCreated, SpecialOffersController.EnsureCreated];

    public override MapIcon[] Icons =>
        [
            new("icons/shop", Icon)
            {
                OpenWindow = () => UIMainController.Open<UIBankShopPopup>(),
                PresentCount = () => DailyDealsController.Instance.HasFreeBox ? 1 : 0,
                Importance = Importance.High,
            },
        ];

    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Shop", Icon, _ => CanPayForCarrots)];

    public override SceneObject[] BoothObjects => [new FairOrnaments()];

    public override string[] PreloadedArtFolders => ["shop", "offers"];

    public override void Register()
    {
        UIReceiveCurrencyPopup.RefillWindows.Supply(Goods.Carrots, () => UIMainController.Open<UIBankShopPopup>());
        UIReceiveCurrencyPopup.RefillWindows.Supply(Goods.Hearts, UIBankShopPopup.OpenAtGoods);
        UIReceiveCurrencyPopup.RefillWindows.Supply(Goods.Coins, () => UIBankShopPopup.OpenAtCoins());
    }

    // Connects to the store, which then sends its prices and reports purchases that were paid for in an earlier run.
    public override void OnMapEntered()
    {
        IapController.Instance.TryInitializePaymentSystem();
        IapController.Instance.SellPromoted();
    }
}
