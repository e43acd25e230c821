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
        WindowTemplate.Of<UIMyClanPopup>("MyClanPopup"), WindowTemplate.Of<UIClanInfoPopup>("ClanInfoPopup"),
        WindowTemplate.Of<UIClanEditPopup>("ClanEditPopup"), WindowTemplate.Of<PopClanBadgeSelect>("PopClanBadgeSelect"),
    ];

    public override Action[] Managers => [ClanDesk.Wake, ClanNews.Wake];

    public override MapTab[] Tabs =>
    [
        new(BottomMenu.Clan, "icons/clan")
        {
            OpensAbove = settings => settings.ClanOpenMatch3Level, Window = UIMainController.Window<UIMyClanPopup>, TellsWhenShut = true,
            Holds = () => GameServer.Instance!.ClanNews,
        },
    ];

    public override void Register()
    {
        UIUserProfilePopup.Clan.Bring(() => new ProfileClan());
        SpecialOffer.Conditions.Bring(SpecialOfferLocation.TeamGift, () => OwnProfile.Instance!.Profile.clantag != "");
    }
}
