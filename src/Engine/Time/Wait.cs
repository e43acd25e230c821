namespace Hopreel.Engine.Time;

/// <summary>Something that is under way and will be done: a routine, a request, a loading scene.</summary>
public interface IPending
{
    bool IsDone { get; }
}

/// <summary>Something under way that is to bring something: an answer, for example.</summary>
public interface IPending<out T> : IPending where T : class
{
    /// <summary>Null until it is done, and when nothing came of it.</summary>
    T? Result { get; }
}

/// <summary>What a routine yields to say when it wants to go on.</summary>
public readonly struct Wait
{
    internal enum Kind : byte { Frame, Seconds, RealSeconds, EndOfFrame, Until, Pending }

    internal readonly Kind What;
    internal readonly float Time;
    internal readonly object? Subject;

    Wait(Kind what, float time = 0, object? subject = null)
    {
        What = what;
        Time = time;
        Subject = subject;
    }

    /// <summary>The next frame.</summary>
    public static Wait Frame => default;

    /// <summary>After all updates of this frame.</summary>
    public static Wait EndOfFrame => new(Kind.EndOfFrame);

    /// <summary>Game time; 0 or less still waits for the next frame.</summary>
    public static Wait Seconds(float seconds) => new(Kind.Seconds, seconds);

    /// <summary>Time as it passes for the player, whatever the game's speed.</summary>
    public static Wait RealSeconds(float seconds) => new(Kind.RealSeconds, seconds);

    /// <summary>A condition, looked at once a frame. One that already holds costs no frame.</summary>
    public static Wait Until(Func<bool> condition) => new(Kind.Until, subject: condition);

    /// <summary>A routine, a request or anything else that will be done.</summary>
    public static Wait For(IPending pending) => new(Kind.Pending, subject: pending);
}
