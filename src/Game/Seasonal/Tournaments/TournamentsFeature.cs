/*
 * Plugs the two tournaments into the game by handing over their save data, windows, controller,
 * map icons, tooltips and a hint about leaving a clan. It keeps no state: icons, tooltips and the
 * hint ask the tournaments of TournamentsController through lambdas, so they follow a round as it
 * changes. The four window types are the ones that the controller's tournaments look up by type.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Social.Clans;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The weekly tournaments: one for players, and one for clans.</summary>
public sealed class TournamentsFeature : Feature
{
    /// <summary>
    /// Each key names a map icon and also ties a tooltip to it, so both uses must stay the same.
    /// </summary>
    const string StarIcon = "HUD.Icon.StarTour",
        ClanIcon = "HUD.Icon.ClanTour";

    public override SavePart[] SaveParts => [SavePart.Of<TournamentData>("tournamentData")];

    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIEventPreWarmPopup>("EventPreWarmPopup"),
            WindowTemplate.Of<UIEventStarTournament>("EventStarTournamentPopup"),
            WindowTemplate.Of<UIEventClanPreWarmPopup>("EventClanPreWarmPopup"),
            WindowTemplate.Of<UIEventClanTournament>("EventClanTournamentPopup"),
        ];

    public override Action[] Managers => [TournamentsController.EnsureCreated];

    public override MapIcon[] Icons =>
        [
            IconOf(TournamentsController.Instance.Star, "icons/tournament", StarIcon, "event.StarTitle"),
            IconOf(TournamentsController.Instance.Clan, "icons/clan-tournament", ClanIcon, "event.ClanTitle"),
        ];

    /// <summary>
    /// The clan bubble also needs a large enough clan. The icon's news count doesn't check this, so
    /// it can be 1 without a bubble.
    /// </summary>
    public override TooltipData[] Tooltips =>
        [
            new BubbleTooltip("Tooltip.StarTour", StarIcon, _ => TournamentsController.Instance.Star.IsNew),
            new BubbleTooltip("Tooltip.ClanTour", ClanIcon, _ =>
                TournamentsController.IsClanMeetEnrollRequirement && TournamentsController.Instance.Clan.IsNew
            ),
        ];

    /// <summary>
    /// The hint is empty until the clan tournament reports something collected.
    /// </summary>
    public override void Register() =>
        ClanActions.LeaveHint.Supply(static () => TournamentsController.Instance.Clan.HasCollected ? Language.Get("event.ClanLeave") : "");

    /// <summary>
    /// Once unlocked, the icon shows only during a round or while a result waits. A waiting result
    /// with a prize counts as a present; one without counts as news, giving 0 presents and 1 news.
    /// </summary>
    static MapIcon IconOf(Tournament tournament, string icon, string textKey, string fullNameKey) =>
        new(icon, textKey)
        {
            FullNameKey = fullNameKey,
            PrefersLeft = true,
            Importance = Importance.High,
            OpensAbove = tournament.OpensAbove,
            OpenWindow = tournament.OpenWindow,
            // A locked tournament may appear as the next feature to open.
            ShouldShow = () => !GameController.Instance.IsFeatureOpen(tournament.OpensAbove) || tournament.IsRunning || tournament.HasResult,
            SecondsLeft = () => tournament.IsRunning ? tournament.SecondsLeft : null,
            PresentCount = () => tournament.Prize != null ? 1 : 0,
            NewsCount = () => tournament.IsNew || (tournament.HasResult && tournament.Prize == null) ? 1 : 0,
            Children = [new IconTournamentView(tournament)],
        };
}
