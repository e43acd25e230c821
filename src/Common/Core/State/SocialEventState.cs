namespace Hopreel.Common.Core.State;

/// <summary>How far a tournament is for this player.</summary>
public enum SocialEventState { None, PreOpenCountDown, Opening, Finished }
