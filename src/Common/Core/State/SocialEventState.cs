namespace Hopreel.Common.Core.State;

/// <summary>The state of a tournament for this player.</summary>
public enum SocialEventState
{
    None,
    PreOpenCountDown,
    Opening,
    Finished,
}
