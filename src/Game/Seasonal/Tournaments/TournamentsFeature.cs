using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The weekly tournaments, of players and of clans.</summary>
public sealed class TournamentsFeature : Feature
{
    public override MapIcon[] Icons =>
    [
        new("icons/tournament", "HUD.Icon.StarTour") { OnLeft = true, OpensAbove = settings => settings.StarTourAttendLevelLeast },
        new("icons/clan-tournament", "HUD.Icon.ClanTour") { OnLeft = true, OpensAbove = settings => settings.ClanTourAttendLevelLeast },
    ];
}
