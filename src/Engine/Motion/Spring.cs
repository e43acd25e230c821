namespace Hopreel.Engine.Motion;

/// <summary>
/// A value that swings with weight to a target that may move at any time, such as a finger; with a fixed end and time, take a <see cref="Tween"/>.
/// It comes out alike however long the frames are.
/// </summary>
public struct Spring(float value)
{
    public float Value = value, Velocity;

    /// <param name="target">Where it comes to rest.</param>
    /// <param name="seconds">About how long it takes.</param>
    /// <param name="bounce">0 glides in; towards 1 it overshoots more and longer.</param>
    /// <param name="delta">Time since the last step.</param>
    /// <returns>Whether it still moves.</returns>
    public bool Step(float target, float seconds, float bounce, float delta)
    {
        if (Value == target && Velocity == 0) return false;
        float pace = 2 * MathF.PI / MathF.Max(seconds, .001f), damping = 1 - bounce;
        float off = Value - target, push = Velocity + damping * pace * off, fade = MathF.Exp(-damping * pace * delta);
        if (bounce <= 0)
        {
            Value = target + (off + push * delta) * fade;
            Velocity = (Velocity - pace * push * delta) * fade;
        }
        else
        {
            float swing = pace * MathF.Sqrt(1 - damping * damping);
            var (sin, cos) = MathF.SinCos(swing * delta);
            Value = target + (off * cos + push / swing * sin) * fade;
            Velocity = (Velocity * cos - (damping * Velocity + pace * off) * pace / swing * sin) * fade;
        }
        if (MathF.Abs(Value - target) > .0005f || MathF.Abs(Velocity) > .005f) return true;
        (Value, Velocity) = (target, 0);
        return true;
    }
}
