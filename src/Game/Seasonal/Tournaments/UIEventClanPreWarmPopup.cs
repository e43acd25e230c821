using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>What the clans' tournament is about. Who has no clan, or one that is too small, is shown the way.</summary>
public sealed class UIEventClanPreWarmPopup : UIEventPreWarmPopup
{
    protected override string Texts => "event.Clan";

    protected override Tournament Tournament => TournamentsController.Instance!.Clan;

    protected override void Enrol() => Run(LookAndEnrol());

    IEnumerator<Wait> LookAndEnrol()
    {
        // Others may have joined since he last saw his clan.
        if (!TournamentsController.IsClanMeetEnrollRequirement && OwnProfile.Instance!.Profile.clantag is not "" and var clan)
            yield return Wait.For(Run(Await(GameServer.Instance!.RequestClanInfo(clan))));
        if (!IsWindowVisible()) yield break;
        if (TournamentsController.IsClanMeetEnrollRequirement)
        {
            base.Enrol();
            yield break;
        }
        CloseWindow();
        string reason = OwnProfile.Instance!.Profile.clantag == "" ? "event.ClanEventDescNoClan" : "event.ClanEventDescNeedMoreMember";
        UIAlertWindowPopup.Ask(new()
        {
            TitleText = Language.Get("event.InformationTitle"),
            DescriptionText = Language.Get(reason, TournamentsController.MembersNeeded),
            ShowButtonDenied = false, ButtonAcceptText = Language.Get("Button.OK"),
        }, _ => UIGameWindow.Instance!.OpenTab(BottomMenu.Clan));
    }
}
