using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Explains the clans' tournament and lets the player take part. Players without a clan, or with too small a clan, are sent to the clan tab.
/// </summary>
public sealed class UIEventClanPreWarmPopup : UIEventPreWarmPopup
{
    protected override string TextKeyPrefix => "event.Clan";

    protected override Tournament Tournament => TournamentsController.Instance.Clan;

    // Players without a clan cannot take part, so they are sent to the clan tab at once.
    public override void OpenWindow()
    {
        if (CanEnrol && OwnProfile.Instance.Profile.clantag == "")
            ExplainRequirement("event.ClanEventDescNoClan");
        else
            base.OpenWindow();
    }

    protected override void Enrol() => Run(CheckClanAndEnrol());

    IEnumerator<Wait> CheckClanAndEnrol()
    {
        // Asks the server, because others may have joined the clan since the player last saw it.
        if (!TournamentsController.IsClanMeetEnrollRequirement && OwnProfile.Instance.Profile.clantag is not "" and var clan)
        {
            var asking = GameServer.Instance.RequestClanInfo(clan);
            yield return Wait.For(Run(WaitForResponse(asking)));
            if (asking.Result == null)
            {
                UILostConnectionPopup.OfferRetry(this, CheckClanAndEnrol);
                yield break;
            }
        }
        if (!IsWindowVisible())
            yield break;
        if (TournamentsController.IsClanMeetEnrollRequirement)
        {
            base.Enrol();
            yield break;
        }
        CloseWindow();
        ExplainRequirement(OwnProfile.Instance.Profile.clantag == "" ? "event.ClanEventDescNoClan" : "event.ClanEventDescNeedMoreMember");
    }

    static void ExplainRequirement(string textKey) =>
        UIAlertWindowPopup.Ask(
            new()
            {
                TitleText = Language.Get("event.InformationTitle"),
                DescriptionText = Language.Get(textKey, TournamentsController.MinClanMembers),
                ShowButtonDenied = false,
                ButtonAcceptText = Language.Get("Button.OK"),
            },
            _ => UIGameWindow.Instance!.OpenTab(BottomMenu.Clan)
        );
}
