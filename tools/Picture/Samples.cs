using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Popups;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Developer;
using Hopreel.Game.Fairs;
using Hopreel.Game.Guests;
using Hopreel.Game.Net;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.TimedEvents;
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Game.Social.Sharing;
using Hopreel.Game.Startup;
using Hopreel.Phone;

namespace Hopreel.Picture;

/// <summary>How to open the windows that show nothing of their own.</summary>
static class Samples
{
    public static string Offer { get; set; } = "1";

    public static string Clan { get; set; } = "";

    public static string Letter { get; set; } = "UpdateApp";

    /// <summary>How far the player has come who looks for a clan.</summary>
    public static int Level { get; set; } = 12;

    public static string Event { get; set; } = "lights";

    /// <summary>Lets the chosen special event run now, also for newcomers.</summary>
    public static SpecialEventItem StartEvent()
    {
        var item = SpecialEventSettings.Current.items.Find(item => item.id == Event)!;
        var today = DateTimeUtils.UnixTimeToDateTime(GameServerTimer.GetServerTime()).Date;
        (item.start, item.end, item.yearly, item.aboveLevel) = (today, today.AddDays(7), false, 0);
        return item;
    }

    public static readonly Dictionary<string, Action<UIBaseWindow>> Openings = new()
    {
        ["AlertWindowPopup"] = _ =>
            UIAlertWindowPopup.Ask(new() { TitleText = "Leave the clan?", DescriptionText = "All the gifts that wait for you there will be lost.", TemplateType = 1 }),
        ["PlayerLevelRankPopup"] = _ =>
        {
            OwnProfile.Instance!.Rename("Zoë");
            UIPlayerLevelRankPopup.Tell(new()
            {
                first = 40,
                arrfriendinfo = [.. Enumerable.Range(0, 40).Select(place => new FriendInfoS
                {
                    usertag = place == 12 ? AppUtils.GetUserTag() : $"TAG{place}", nick = $"Rabbit {place}", level = 40 - place,
                    totalscore = 50 + (40 - place) * (place < 30 ? 100 : 1),
                })],
            });
        },
        ["InformationTextPopup"] = _ => UIInformationWindowPopup.Tell("HUD.ComingSoon"),
        ["FairsPopup"] = window =>
        {
            // All but the last are open, and its stars are nearly there.
            StorageController.Part<TravelData>().opened = AreaSettings.Current.Road.Length - 1;
            GameController.Instance!.AddStars(AreaSettings.Current.Road[^1].starNeeded - 2, ignoreSave: true);
            foreach (var fair in AreaController.Opened) NPCController.Instance!.Meet(NPCPresetSettings.Current[fair.Name]);
            window.OpenWindow();
        },
        ["EpisodeUnlockPopup"] = _ =>
        {
            GameController.Instance!.AddStars(100, ignoreSave: true);
            UIEpisodeUnlockPopup.Open();
        },
        ["SceneLoadingScreen"] = window =>
        {
            window.OpenWindow();
            var loading = (UISceneLoadingScreen)window;
            loading.ShowScene();
            GameController.Instance!.SetUserInput(GameController.UserInputNick, "Zoë");
            loading.ShowPlayButton();
        },
        ["UserProfilePopup"] = _ => UIUserProfilePopup.Open(new() { usertag = "MAPLE", nick = "Maple", level = 12 }),
        ["MyClanPopup"] = window =>
        {
            StorageController.Progress.HighestLevel = StorageController.Progress.Level = Level;
            StorageController.Progress.HeldBack.Clear();
            if (Clan != "") GameServer.Instance!.PostJoinOrLeftClan(Clan, join: true);
            window.OpenWindow();
        },
        ["AchievementPopup"] = _ => StorageController.Progress.Spin = 100,
        ["ClanEditPopup"] = window =>
        {
            var profile = new UserProfileS { usertag = AppUtils.GetUserTag(), clantag = "MOLES" };
            var clan = new ClanInfoS { clantag = "MOLES", name = "Midnight Moles", desc = "We dig it.", badge = "1_4_9", foundertag = profile.usertag };
            (StorageController.Part<ProfileData>().profile, StorageController.Part<ProfileData>().clan) = (profile, clan);
            window.OpenWindow();
        },
        ["ClanInfoPopup"] = _ => UIClanInfoPopup.Open(new() { clantag = Clan == "" ? "BIGTOP" : Clan }),
        ["PopClanBadgeSelect"] = _ => PopClanBadgeSelect.Ask("2_1_2", _ => { }),
        ["UserInput"] = _ => UIUserInputWindow.AskBefore("Climb", _ => { }),
        ["SysSharePopup"] = _ => UISysSharePopup.Open(SysShareType.NewHighCoins, 18500),
        ["TresureFlyPopup"] = window => ((UITresureFlyPopup)window).OpenPopup("giftbox_2", GiftPack.Of("DailyTarget").Owe()),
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
        ["PostPopup"] = window =>
        {
            Grants.Instance!.Take(FieldJson.Read<List<Grant>>("""[{"number":1,"source":"mail","gifts":[{"id":"Coins","amount":300},{"id":"Lives"},{"id":"Timed_Lives","amount":30}]}]"""));
            window.OpenWindow();
        },
        ["InboxPopup"] = window =>
        {
            // With --online friends have written too.
            Device.SocialNetwork.LogIn("Zoë", "a word", () => { });
            MailManager.Instance!.AddMail("Welcome");
            for (int i = 0; i < 3; i++) RequestsManager.Instance!.AddRequest("CommonReward");
            GameController.Instance!.RemoveOneHeart();
            App.After(2.5f, window.OpenWindow);
        },
        ["MailPopup"] = _ =>
        {
            MailManager.Instance!.AddMail(Letter);
            MailManager.Instance.OpenNext();
        },
        ["More"] = window =>
        {
            BusyMap.ShowIcons();
            window.OpenWindow();
        },
        ["MissingForNDaysPopup"] = window =>
        {
            StorageController.Part<DailyBonusData>().returnDays = 5;
            window.OpenWindow();
        },
        ["EventPreWarmPopup"] = window => InvokeHelper.Invoke(Hear(window)),
        ["EventClanPreWarmPopup"] = window => InvokeHelper.Invoke(Hear(window)),
        ["EventStarTournamentPopup"] = window => InvokeHelper.Invoke(Compete(TournamentsController.Instance!.Star, window)),
        ["EventClanTournamentPopup"] = window => InvokeHelper.Invoke(Compete(TournamentsController.Instance!.Clan, window)),
        ["BattlePassOfferPopup"] = _ => ShowOffer("50"),
        ["BattlePassEventPopup"] = window => ((UIBattlePassEventPopup)window).Open(ended: null),
        ["VintoPassPopup"] = window =>
        {
            StorageController.Part<VintoPassData>().collected = 330;
            VintoPassController.Instance!.Advance();
            foreach (int step in new[] { 0, 1, 2, 4 }) VintoPassController.Instance.Claim(PassTrack.Free, step);
            window.OpenWindow();
        },
        ["BankShopPopup"] = window =>
        {
            // With all that is on offer for who has come far.
            RaiseLevel();
            SpecialOffer.Conditions.Bring(SpecialOfferLocation.TeamGift, () => true);
            SpecialOffersController.Instance!.Add(ShippedOffers);
            window.OpenWindow();
        },
        ["OpenGiftBoxPopup"] = _ => UIOpenGiftBoxPopup.Give(GiftPack.Of("RndDailyBonusDay7")),
        ["SpecialOfferPopup"] = _ => ShowOffer(Offer),
        ["GiftOfferPopup"] = _ => ShowOffer("68"),
        ["EndlessTreasurePopup"] = window =>
        {
            SpecialOffersController.Instance!.Add(ShippedOffers);
            // Some are found, and the next has to be bought.
            StorageController.Part<EndlessTreasureData>().TreasureToday.currentRewardIndex = 3;
            window.OpenWindow();
        },
        ["SpecialEventPopup"] = _ =>
        {
            var item = StartEvent();
            App.After(.5f, () => UISpecialEventPopup.Open(item));
        },
        ["TestPopup"] = window =>
        {
            DeveloperFeature.Allow();
            window.OpenWindow();
        },
        ["SavesResolverWindow"] = _ =>
        {
            var elsewhere = new SaveUserData { progressData = { HighestLevel = 12 } };
            elsewhere.progressData.AddCurrency(24500, SoftCurrencyType.Coins);
            UISavesResolver.Ask(elsewhere, _ => { });
        },
        ["UpdatePopup"] = _ =>
        {
            ResourceManager.GetGeneralSettings().updatePage = "https://example.com";
            UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.SoftUpdate);
        },
        ["StoreSheet"] = _ => IapController.Instance!.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey("coins_chest")!),
        ["SlotMachinePopup"] = window =>
        {
            // With all that is counted there.
            StorageController.Progress.HighestLevel = StorageController.Progress.Level = 9;
            GameController.Instance!.DoubleChip.Use(754);
            GameController.Instance.TimedRainbow.Use(230);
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

    static void RaiseLevel()
    {
        StorageController.Progress.HighestLevel = StorageController.Progress.Level = 24;
        StorageController.Progress.HeldBack.Clear();
    }

    // The game server tells which tournament runs.
    static IEnumerator<Wait> Hear(UIBaseWindow window)
    {
        RaiseLevel();
        yield return Wait.Seconds(1);
        window.OpenWindow();
    }

    // He has taken part for a while.
    static IEnumerator<Wait> Compete(Tournament tournament, UIBaseWindow window)
    {
        RaiseLevel();
        yield return Wait.For(GameServer.Instance!.PostJoinOrLeftClan(Clan != "" ? Clan : "CLOVER", join: true));
        yield return Wait.For(tournament.Enrol());
        tournament.Count.Add(50);
        tournament.Collect();
        yield return Wait.Seconds(4);
        window.OpenWindow();
    }

    static void OpenMiniGame(UIBaseWindow window)
    {
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        ((SLMiniGamePopup)window).SetData(new(new(SlotMachineSettings.Shipped, window is SLAttackPopup ? Symbols.Attack : Symbols.Raid)), null);
        window.OpenWindow();
    }
}
