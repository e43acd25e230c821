namespace Hopreel.Engine.Motion;

/// <summary>
/// A value that follows its target like a weight on a spring. For targets that may change at any time, such as the position of a finger;
/// for a fixed end and duration, use a <see cref="Tween"/>. The result does not depend on the frame rate.
/// </summary>
public struct Spring(float value)
{
    public float Value = value,
        Velocity;

    /// <param name="target">The value at which the spring comes to rest.</param>
    /// <param name="seconds">About how long the spring takes to reach the target.</param>
    /// <param name="bounce">0 to 1. At 0 the value does not overshoot; the higher, the further and longer it swings.</param>
    /// <param name="delta">Seconds since the last step.</param>
    /// <returns>False if the value was already at rest at the target.</returns>
    public bool Step(float target, float seconds, float bounce, float delta)
    {
        if (Value == target && Velocity == 0)
            return false;
        float pace = 2 * MathF.PI / MathF.Max(seconds, .001f),
            damping = 1 - bounce;
        float off = Value - target,
            push = Velocity + damping * pace * off,
            fade = MathF.Exp(-damping * pace * delta);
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
        // The tolerance grows with the target, because a float near a large target is too coarse to come closer.
        float tolerance = .0005f * MathF.Max(1, MathF.Abs(target) / 1000);
        if (MathF.Abs(Value - target) > tolerance || MathF.Abs(Velocity) > 10 * tolerance)
            return true;
        (Value, Velocity) = (target, 0);
        return true;
    }
}
