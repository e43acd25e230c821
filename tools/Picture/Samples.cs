using Hopreel.Game.Core.Save;
using Hopreel.Game.Core.State;
using Hopreel.Game.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Startup;
using Hopreel.Game.Ui.Popups;
using Hopreel.Game.Ui.Rewards;
using Hopreel.Game.Ui.Windows;

namespace Hopreel.Picture;

/// <summary>How to open the windows that show nothing of their own.</summary>
static class Samples
{
    public static string Offer { get; set; } = "1";

    public static readonly Dictionary<string, Action<UIBaseWindow>> Openings = new()
    {
        ["AlertWindowPopup"] = window =>
        {
            var alert = (UIAlertWindowPopup)window;
            alert.SetData(new() { TitleText = "Leave the clan?", DescriptionText = "All the gifts that wait for you there will be lost." });
            alert.OpenPopup();
        },
        ["ServicePopup"] = window => ((UIServicePopup)window).OpenPopup(null, "A new day, a new gift. Come back tomorrow!", "Good", "Later"),
        ["InformationTextPopup"] = _ => UIInformationWindowPopup.Tell("HUD.ComingSoon"),
        ["SceneLoadingScreen"] = window =>
        {
            window.OpenWindow();
            var loading = (UISceneLoadingScreen)window;
            loading.ShowScene();
            loading.ShowProgress(.6f, "LoadingScreen.downloadingres");
        },
        ["TresureFlyPopup"] = window => ((UITresureFlyPopup)window).OpenPopup(3, "icons/coins", "icons/carrot", "icons/heart"),
        ["FlyToolPopup"] = window =>
        {
            var flight = (UIFlyToolPopup)window;
            flight.SetData(new Image("icons/gift"), App.Root.Find("Carrot")!, App.Root.Find("Booth")!);
            flight.OpenPopup();
        },
        ["LateRewardsPopup"] = window =>
        {
            foreach (var (goods, amount) in new[] { (Goods.Coins, 800), (Goods.Carrots, 10), (Goods.InfiniteLives, 1800) })
                GameController.Instance!.Arrived[goods] = amount;
            window.OpenWindow();
        },
        ["MissingForNDaysPopup"] = window =>
        {
            StorageController.Part<DailyBonusData>().returnDays = 5;
            window.OpenWindow();
        },
        ["OpenGiftBoxPopup"] = _ => UIOpenGiftBoxPopup.Give(GiftPack.Of("RndDailyBonusDay7")),
        ["SpecialOfferPopup"] = _ => ShowOffer(Offer),
        ["GiftOfferPopup"] = _ => ShowOffer("68"),
        ["EndlessTreasurePopup"] = window =>
        {
            SpecialOffersController.Instance!.Add(ShippedOffers);
            window.OpenWindow();
        },
        ["SavesResolverWindow"] = _ =>
        {
            var elsewhere = new ProgressData { HighestLevel = 12 };
            elsewhere.AddCurrency(24500, SoftCurrencyType.Coins);
            UISavesResolver.Ask(elsewhere, _ => { });
        },
        ["UpdatePopup"] = _ => UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.SoftUpdate),
        ["StoreSheet"] = _ => IapController.Instance!.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey("coins_chest")!),
        ["SlotMachinePopup"] = window =>
        {
            // With all that is counted there.
            StorageController.Progress.HighestLevel = StorageController.Progress.Level = 9;
            GameController.Instance!.DoubleChip.Use(754);
            window.OpenWindow();
        },
        ["SLAttackPopup"] = OpenMiniGame,
        ["SLRaidPopup"] = OpenMiniGame,
    };

    static OfferList ShippedOffers => FieldJson.Read<OfferList>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "offers.json")));

    static void ShowOffer(string id)
    {
        var offers = SpecialOffersController.Instance!;
        offers.Add(ShippedOffers);
        var offer = offers.GetByKey(id) ?? throw new ArgumentException($"there is no offer {id}");
        // Whatever day it is.
        offer.AutoCycleLast = 7;
        // The store tells the prices first.
        App.After(.5f, () => offers.ShowSpecialOffer(offer));
    }

    static void OpenMiniGame(UIBaseWindow window)
    {
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        ((SLMiniGamePopup)window).SetData(new(new(SlotMachineSettings.Shipped, window is SLAttackPopup ? Symbols.Attack : Symbols.Raid)), null);
        window.OpenWindow();
    }
}
