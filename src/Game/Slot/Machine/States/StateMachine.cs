namespace Hopreel.Game.Slot.Machine.States;

/// <summary>Keeps the current state. A state may change to the next one while it is being entered.</summary>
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
