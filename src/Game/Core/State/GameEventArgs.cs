namespace Hopreel.Game.Core.State;

public class GameEventArgs;

/// <summary>A value before and after a change.</summary>
public sealed class ValueChangedArgs<T>(T old, T @new) : GameEventArgs
{
    public T Old { get; } = old;
    public T New { get; } = @new;
}

public delegate void GameEventDelegate<in TArgs>(TArgs args);
