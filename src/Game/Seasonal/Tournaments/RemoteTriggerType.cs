namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Requests to the game server about the tournament of players ("star") or of clans. The server knows them by their numbers, so keep the order.
/// </summary>
public enum RemoteTriggerType
{
    None,
    EnrollStarTour,
    EnrollClanTour,
    CheckStarTour,
    CheckClanTour,
    ClaimStarTour,
    ClaimClanTour,
}
