/*
 * Maps window names to actions that prepare data and open the window. Program loads a window and
 * passes it to Open, which asks each Samples object in turn and falls back to a plain OpenWindow.
 * Subclasses add windows by overriding Openings, and take part in the busy map through OnBusyDay.
 * Most preparation changes the game's global state, so it has to happen before the window opens.
 */
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Popups;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Net;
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
using Hopreel.Phone;

namespace Hopreel.Picture;

/// <summary>
/// Opens windows that would be empty without sample data. The samples of removable features are kept with the feature's tests, such as
/// tests/Game/Daily/Picture/DailySamples.cs, and are found automatically.
/// </summary>
class Samples
{
    /// <summary>
    /// Includes Samples itself, since a type is assignable to itself. A subclass must be in this
    /// assembly, must not be abstract and needs a public constructor without parameters, or
    /// creating it throws.
    /// </summary>
    static readonly Samples[] all =
    [
        .. typeof(Samples)
            .Assembly.GetTypes()
            .Where(static type => type.IsAssignableTo(typeof(Samples)))
            .Select(static type => (Samples)Activator.CreateInstance(type)!),
    ];

    /// <summary>
    /// The key of the offer that SpecialOfferPopup shows.
    /// </summary>
    public static string Offer { get; set; } = "1";

    /// <summary>
    /// If empty, MyClanPopup joins no clan first and ClanInfoPopup shows BIGTOP.
    /// </summary>
    public static string Clan { get; set; } = "";

    public static string Letter { get; set; } = "UpdateApp";

    /// <summary>The player's level. Null for a level that suits the window.</summary>
    public static int? Level { get; set; }

    public static string Event { get; set; } = "lights";

    /// <summary>
    /// The keys are the names that Program is given. An action that ignores its argument opens the
    /// window through the game's own method, which also supplies the data. The others fill in state
    /// and then open the window they were handed. The dictionary is built anew on each read, so the
    /// actions see the current options.
    /// </summary>
    protected virtual Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["AlertWindowPopup"] = _ =>
                UIAlertWindowPopup.Ask(
                    new()
                    {
                        TitleText = "Leave the clan?",
                        DescriptionText = "All the gifts that wait for you there will be lost.",
                        TemplateType = 1,
                    }
                ),
            ["PlayerLevelRankPopup"] = _ =>
            {
                // The row at place 12 carries the player's own tag and so stands for the player.
                // Scores fall by 100 a place down to 50 + 11 * 100 = 1150 at place 29, then drop
                // to 50 + 10 = 60 at place 30 and fall by 1 from there.
                OwnProfile.Instance.Rename("Zoë");
                UIPlayerLevelRankPopup.OpenIfClimbed(
                    new()
                    {
                        first = 40,
                        arrfriendinfo =
                        [
                            .. Enumerable
                                .Range(0, 40)
                                .Select(place => new FriendInfoS
                                {
                                    usertag = place == 12 ? AppUtils.GetUserTag() : $"TAG{place}",
                                    nick = $"Rabbit {place}",
                                    level = 40 - place,
                                    totalscore = 50 + (40 - place) * (place < 30 ? 100 : 1),
                                }),
                        ],
                    }
                );
            },
            ["InformationTextPopup"] = _ => UIInformationWindowPopup.Tell("HUD.ComingSoon"),
            ["LostConnection"] = _ => UILostConnectionPopup.Tell(PopupMessage.CheckConnection),
            ["UserProfilePopup"] = _ =>
                UIUserProfilePopup.Open(
                    new()
                    {
                        usertag = "MAPLE",
                        nick = "Maple",
                        level = 12,
                    }
                ),
            ["MyClanPopup"] = window =>
            {
                Reach(12);
                // Joins the clan before the window opens.
                if (Clan != "")
                    GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
                window.OpenWindow();
            },
            ["ClanEditPopup"] = window =>
            {
                // Without a server, the player has no tag yet.
                if (AppUtils.GetUserTag() == "")
                    LocalStorage.Instance.SaveUserTag("MAPLE");
                // The profile and the clan share the clan tag, and the founder's tag is the
                // player's own, so the player appears as the founder of this clan.
                var profile = new UserProfileS { usertag = AppUtils.GetUserTag(), clantag = "MOLES" };
                var clan = new ClanInfoS
                {
                    clantag = "MOLES",
                    name = "Midnight Moles",
                    desc = "We dig it.",
                    badge = "1_4_9",
                    foundertag = profile.usertag,
                };
                (StorageController.Part<ProfileData>().profile, StorageController.Part<ProfileData>().clan) = (profile, clan);
                window.OpenWindow();
            },
            ["ClanInfoPopup"] = _ => UIClanInfoPopup.Open(new() { clantag = Clan == "" ? "BIGTOP" : Clan }),
            ["PopClanBadgeSelect"] = _ => PopClanBadgeSelect.Ask("2_1_2", _ => { }),
            ["UserInput"] = _ => UIUserInputWindow.AskForNameBefore("Climb", _ => { }),
            ["SysSharePopup"] = _ => UISysSharePopup.Open(SysShareType.NewHighCoins, 18500),
            ["TresureFlyPopup"] = window => ((UITresureFlyPopup)window).OpenPopup("giftbox_2", GiftPack.Of("DailyTarget").RecordAsPending()),
            ["FlyToolPopup"] = window =>
            {
                var flight = (UIFlyToolPopup)window;
                // Both objects are looked up by name in the scene, so the map has to be open
                // already.
                flight.SetData(new Image("icons/gift"), App.Root.Find("Carrot")!, App.Root.Find("Booth")!);
                flight.OpenPopup();
            },
            ["LateRewardsPopup"] = window =>
            {
                // Covers plain, timed and currency goods in one window. The rewards are entered
                // before it opens.
                foreach (
                    var (goods, amount) in new[] { (Goods.Coins, 800), (Goods.Carrots, 10), (Goods.InfiniteLives, 1800), (Goods.Of(SoftCurrencyType.Keys), 2) }
                )
                    GameController.Instance.LateRewards[goods] = amount;
                window.OpenWindow();
            },
            ["PostPopup"] = window =>
            {
                // Hands over a grant in the JSON form that FieldJson reads, mixing gifts with and
                // without an amount.
                Grants.Instance.Take(
                    FieldJson.Read<List<Grant>>(
                        """
                        [{"number":1,"source":"mail","gifts":[
                            {"id":"Coins","amount":300},{"id":"Lives"},{"id":"Timed_Lives","amount":30},{"id":"Carrot","amount":5},{"id":"Keys"}]}]
                        """
                    )
                );
                window.OpenWindow();
            },
            ["InboxPopup"] = window =>
            {
                // With --online and --after 5, the inbox also contains letters from friends.
                Device.SocialNetwork.LogIn(new("77", "of Zoë", "Zoë"));
                // One letter, three requests and a missing heart are set up first, so that the
                // window finds them when it opens.
                MailManager.Instance.AddMail("Welcome");
                for (int i = 0; i < 3; i++)
                    RequestsManager.Instance.AddRequest("CommonReward");
                GameController.Instance.RemoveOneHeart();
                window.OpenWindow();
            },
            ["MailPopup"] = _ =>
            {
                // The letter is added to the mail and then opened by MailManager, so the window
                // passed in is not used.
                MailManager.Instance.AddMail(Letter);
                MailManager.Instance.OpenNext();
            },
            ["More"] = window =>
            {
                BusyMap.ShowIcons();
                window.OpenWindow();
            },
            ["BankShopPopup"] = window =>
            {
                // Shows everything that is on offer for an advanced player.
                Reach(24);
                // Supplies a condition for the TeamGift location that is always true.
                SpecialOffer.Conditions.Supply(SpecialOfferLocation.TeamGift, () => true);
                AddShippedOffers();
                window.OpenWindow();
            },
            ["OpenGiftBoxPopup"] = _ => UIOpenGiftBoxPopup.Give(GiftPack.Of("RndDailyBonusDay7")),
            ["SpecialOfferPopup"] = _ => ShowOffer(Offer),
            ["GiftOfferPopup"] = _ => ShowOffer("68"),
            ["SavesResolverWindow"] = _ =>
            {
                // Builds a second save, at level 12 with 24500 coins, for the player to choose
                // between. The answer is ignored.
                var elsewhere = new SaveUserData { progressData = { HighestLevel = 12, LastSaveDate = 1 } };
                elsewhere.progressData.AddCurrency(24500, SoftCurrencyType.Coins);
                UISavesResolver.Ask(elsewhere, "SavesResolver.ServerDescription", now: true, _ => { });
            },
            ["UpdatePopup"] = _ =>
            {
                // The page is set before the window is asked for.
                ResourceManager.GetGeneralSettings().updatePage = "https://example.com";
                UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.SoftUpdate);
            },
            ["StoreSheet"] = _ => IapController.Instance.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey("coins_chest")!),
            ["SlotMachinePopup"] = window =>
            {
                // Shows all the counters that the slot machine can have.
                Reach(9);
                // Adds time to both timers before the window opens, so that their counters have
                // something to show.
                GameController.Instance.DoubleChip.AddTime(754);
                GameController.Instance.TimedRainbow.AddTime(230);
                window.OpenWindow();
            },
            ["SLAttackPopup"] = OpenMiniGame,
            ["SLRaidPopup"] = OpenMiniGame,
        };

    /// <summary>
    /// Takes the first opening found for the name, in the order of all, so if two classes describe
    /// the same window the later one is ignored. A window without an opening is simply opened.
    /// </summary>
    public static void Open(string name, UIBaseWindow window)
    {
        if (all.Select(samples => samples.Openings.GetValueOrDefault(name)).FirstOrDefault(open => open != null) is { } open)
            open(window);
        else
            window.OpenWindow();
    }

    /// <summary>Starts everything that can happen on the map at the same time, for <see cref="BusyMap"/>.</summary>
    public static void BeginBusyDay() => Array.ForEach(all, static samples => samples.OnBusyDay());

    /// <summary>
    /// Does nothing here, so that a subclass without anything to start on the busy map need not
    /// override it.
    /// </summary>
    protected virtual void OnBusyDay() { }

    /// <summary>Adds the offers of src/Server/offers.json, unless the game has received them from its server.</summary>
    protected static void AddShippedOffers()
    {
        var offers = SpecialOffersController.Instance;
        // Offer 1 serves as the sign that offers are present, which also keeps a second call from
        // adding them twice. The file is read from the program's own folder.
        if (offers.GetByKey("1") == null)
            offers.Add(FieldJson.Read<OfferList>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "offers.json"))));
    }

    /// <summary>
    /// Throws for an unknown id. The window opens half a second after the call, within the one
    /// second that Program lets pass by default. With an --after below 0.5 the picture would be
    /// taken too early.
    /// </summary>
    protected static void ShowOffer(string id)
    {
        AddShippedOffers();
        var offers = SpecialOffersController.Instance;
        var offer = offers.GetByKey(id) ?? throw new ArgumentException($"there is no offer {id}");
        // Puts the offer on sale on every day of the week.
        offer.AutoCycleLast = 7;
        // The store has to report the prices first.
        App.After(.5f, () =>
        {
            // False means that no window was shown. The logged error tells the user why the
            // picture lacks the offer.
            if (!offers.ShowSpecialOffer(offer))
                App.Log.Error($"offer {id} has no window of its own: SpecialOffers.json does not describe \"{offer.AssetName}\"");
        });
    }

    /// <summary>Sets the player's level to <see cref="Level"/>, or to the given level if <see cref="Level"/> is null.</summary>
    public static void Reach(int level)
    {
        // A level from --level wins over the one a sample asks for: with --level 30, Reach(24)
        // sets 30. The highest level is set along with the current one, so the two agree.
        StorageController.Progress.HighestLevel = StorageController.Progress.Level = Level ?? level;
        StorageController.Progress.HeldBack.Clear();
    }

    /// <summary>
    /// Serves both mini games. The slot machine is opened first, then the mini game gets its data,
    /// with the Attack symbol for SLAttackPopup and Raid for the other, and only then opens on top.
    /// </summary>
    static void OpenMiniGame(UIBaseWindow window)
    {
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        ((SLMiniGamePopup)window).SetData(new(new(SlotMachineSettings.Default, window is SLAttackPopup ? Symbols.Attack : Symbols.Raid)), null);
        window.OpenWindow();
    }
}
