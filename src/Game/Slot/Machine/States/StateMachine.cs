namespace Hopreel.Game.Slot.Machine.States;

/// <summary>One state at a time. A state may already change to the next while it is being entered.</summary>
public sealed class StateMachine
{
    public State? CurrentState { get; private set; }

    public void ChangeState(State newState)
    {
        var oldState = CurrentState;
        CurrentState = newState;
        newState.EnterFrom(oldState);
    }
}
