namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>What is asked about a tournament: the player's own (star) or that of his clan.</summary>
public enum RemoteTriggerType { None, EnrollStarTour, EnrollClanTour, CheckStarTour, CheckClanTour, ClaimStarTour, ClaimClanTour }
