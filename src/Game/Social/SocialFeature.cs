/*
 * Declares what the social part adds to the game: windows, save parts, managers, a map tab,
 * tooltips and pictures, each as a list for the code that runs the features. Register hands
 * callbacks to the settings window and the special offers, while Arrive works on the mail manager
 * and the HUD, which must exist by then.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ribbons;
using Hopreel.Game.Social.Sharing;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;
using Hopreel.Phone;

namespace Hopreel.Game.Social;

/// <summary>Other players: gifts and lives from them, letters and clans.</summary>
public sealed class SocialFeature : Feature
{
    /// <summary>
    /// The names are keys: the tooltips below refer to "FollowUSPopup" and "RateUsPopup" by the
    /// same strings, so rename them together.
    /// </summary>
    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIInviteFriendsWithCodePopup>("InviteFriendsWithCodePopup"), WindowTemplate.Of<UIRateUsPopup>("RateUsPopup"), WindowTemplate.Of<UIRibbonWindow>("AchievementPopup"),
        WindowTemplate.Of<UIFollowUsPopup>("FollowUSPopup"), WindowTemplate.Of<UIGuestBookPopup>("FacebookSignIn"),
        WindowTemplate.Of<UIUserProfilePopup>("UserProfilePopup"),
        WindowTemplate.Of<UIUserInputWindow>("UserInput"), WindowTemplate.Of<UIMyClanPopup>("MyClanPopup"),
        WindowTemplate.Of<UIClanInfoPopup>("ClanInfoPopup"), WindowTemplate.Of<UIClanEditPopup>("ClanEditPopup"),
        WindowTemplate.Of<PopClanBadgeSelect>("PopClanBadgeSelect"),
        WindowTemplate.Of<UISysSharePopup>("SysSharePopup"),
        WindowTemplate.Of<UIInboxPopup>("InboxPopup"), WindowTemplate.Of<UIMailPopup>("MailPopup"),
    ];

    public override SavePart[] Save => [SavePart.Of<RequestData>("requestData"), SavePart.Of<MailData>("mailData"), SavePart.Of<ProfileData>("profileData")];

    /// <summary>
    /// These are references to the Wake methods, which do not run when the list is read. Arrive and
    /// the inbox tooltip use the Instance of some of these managers without a null check, so they
    /// depend on the managers having been created first.
    /// </summary>
    public override Action[] Managers =>
    [
        RequestsManager.Wake, MailManager.Wake, MessagesManager.Wake, RankingPlayers.Wake, PlayerPictures.Wake, OwnProfile.Wake, ClanDesk.Wake, Achievements.Wake,
    ];

    public override MapTab[] Tabs =>
    [
        new(BottomMenu.Clan, "icons/clan")
        {
            // The window and the news are looked up when the delegates are called, so
            // GameServer.Instance need not exist yet when the tab is declared.
            OpensAbove = settings => settings.ClanOpenMatch3Level, Window = UIMainController.Window<UIMyClanPopup>, TellsWhenShut = true,
            Waits = () => GameServer.Instance!.ClanNews,
        },
    ];

    /// <summary>
    /// The inbox bubble compares two counts: with 3 messages and 3 letters it stays away, and a
    /// fourth message that is no letter brings it up.
    /// </summary>
    public override TooltipData[] Tooltips =>
    [
        new LetterTooltip(),
        // Letters open by themselves.
        new BubbleTooltip("Tooltip.Inbox", "Inbox", _ => MessagesManager.Instance!.Count > MailManager.Instance!.mails.Count),
        new WindowTooltip("FollowUSPopup", game => game.GetSpinCount() >= 100 && !StorageController.Progress.EverFollowUs) { Times = 2 },
        new WindowTooltip("RateUsPopup", UIRateUsPopup.IsGoodMoment) { Times = UIRateUsPopup.MostTimes },
        new GuestBookTooltip(),
    ];

    public override string[] Pictures => ["social", "mail"];

    public override void Arrive()
    {
        MailManager.Instance!.CheckUpdateAward();
        UIGameWindow.Instance!.Hearts.Add(new UIHeartsNotificationElement());
    }

    public override void Register()
    {
        UISettingsWindow.Account = () => new AccountRow();
        // The profile is read at each evaluation, so joining or leaving a clan counts without
        // registering again. Assigning by key replaces an earlier condition for this location.
        SpecialOffer.Conditions[SpecialOfferLocation.TeamGift] = () => OwnProfile.Instance!.Profile.clantag != "";
    }
}
