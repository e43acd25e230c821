namespace Hopreel.Engine.Time;

/// <summary>An operation in progress that will end: a routine, a request, the loading of a scene.</summary>
public interface IPending
{
    bool IsDone { get; }
}

/// <summary>An operation in progress that has a result, such as the response to a request.</summary>
public interface IPending<out T> : IPending
    where T : class
{
    /// <summary>Null until the operation is done, and if it has failed.</summary>
    T? Result { get; }
}

/// <summary>Yielded by a routine to say what it waits for.</summary>
public readonly struct Wait
{
    internal enum Kind : byte
    {
        Frame,
        Seconds,
        RealSeconds,
        EndOfFrame,
        Until,
        Pending,
    }

    internal readonly Kind What;
    internal readonly float Time;
    internal readonly object? Subject;

    Wait(Kind what, float time = 0, object? subject = null)
    {
        What = what;
        Time = time;
        Subject = subject;
    }

    /// <summary>Waits for the next frame.</summary>
    public static Wait Frame => default;

    /// <summary>Waits until all updates of this frame are done.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    /// <summary>Waits for some game time. 0 or less still waits for the next frame.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    /// <summary>Waits for some real time, whatever the game's speed.</summary>
    public static Wait RealSeconds(float seconds) => new(Kind.RealSeconds, seconds);

    /// <summary>Waits until a condition is true. Checked at once and then in every frame, so the routine may continue in the same frame.</summary>
    public static Wait Until(Func<bool> condition) => new(Kind.Until, subject: condition);

    /// <summary>Waits until an operation is done. If it is done already, the routine continues in the same frame.</summary>
    public static Wait For(IPending pending) => new(Kind.Pending, subject: pending);
}
