namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>How far a tournament is for this player.</summary>
public enum SocialEventState { None, PreOpenCountDown, Opening, Finished }
