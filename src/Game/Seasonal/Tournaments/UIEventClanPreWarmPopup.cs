using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>What the clans' tournament is about. Who has no clan, or one that is too small, is shown the way.</summary>
public sealed class UIEventClanPreWarmPopup : UIEventPreWarmPopup
{
    protected override string Texts => "event.Clan";

    protected override Tournament Tournament => TournamentsController.Instance!.Clan;

    protected override void Enrol()
    {
        int needed = TournamentsController.MembersNeeded;
        if (TournamentsController.IsClanMeetEnrollRequirement)
        {
            base.Enrol();
            return;
        }
        CloseWindow();
        UIAlertWindowPopup.Ask(new()
        {
            TitleText = Language.Get("event.InformationTitle"),
            DescriptionText = Language.Get(OwnProfile.Instance!.Profile.clantag == "" ? "event.ClanEventDescNoClan" : "event.ClanEventDescNeedMoreMember", needed),
            ShowButtonDenied = false, ButtonAcceptText = Language.Get("Button.OK"),
        }, _ => UIGameWindow.Instance!.OpenTab(BottomMenu.Clan));
    }
}
