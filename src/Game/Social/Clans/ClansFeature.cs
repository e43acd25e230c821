/*
 * Plugs clans into the game by handing over lists and delegates. The properties list the popups,
 * the creators of the two managers and the map tab with its news count. Register adds a clan row
 * to player profiles and ties one special offer to clan membership.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Clans: players can found or join one, talk to its members, and give each other lives.</summary>
public sealed class ClansFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIMyClanPopup>("MyClanPopup"),
            WindowTemplate.Of<UIClanInfoPopup>("ClanInfoPopup"),
            WindowTemplate.Of<UIClanEditPopup>("ClanEditPopup"),
            WindowTemplate.Of<PopClanBadgeSelect>("PopClanBadgeSelect"),
        ];

    public override Action[] Managers => [ClanActions.EnsureCreated, ClanNews.EnsureCreated];

    public override MapTab[] Tabs =>
        [
            new(BottomMenu.Clan, "icons/clan")
            {
                OpensAbove = settings => settings.ClanOpenMatch3Level,
                Window = UIMainController.Window<UIMyClanPopup>,
                OpensWhenLocked = true,
                NewsCount = () => GameServer.Instance.NewClanMessageCount,
            },
        ];

    public override void Register()
    {
        UIUserProfilePopup.Clan.Supply(() => new ProfileClan());
        // Reads the tag each time the condition is evaluated, so joining or leaving a clan counts
        // without registering again. An empty tag means no clan.
        SpecialOffer.Conditions.Supply(SpecialOfferLocation.TeamGift, () => OwnProfile.Instance.Profile.clantag != "");
    }
}
