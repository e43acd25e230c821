namespace Hopreel.Engine.Motion;

/// <summary>The way from one key of a clip to the next.</summary>
public enum ClipCurve
{
    /// <summary>Starts and ends gently.</summary>
    Smooth,
    Linear,
    /// <summary>Gathers speed: falling, winding up.</summary>
    In,
    /// <summary>Loses speed: rising, coming to rest.</summary>
    Out,
    /// <summary>Goes a little too far and comes back.</summary>
    Over,
    /// <summary>Draws back before it goes.</summary>
    Wind,
    /// <summary>Swings about its end until it rests.</summary>
    Spring,
    /// <summary>Hits its end and hops.</summary>
    Bounce,
    /// <summary>Stays, then changes at once.</summary>
    Hold,
}

static class ClipCurves
{
    const float Overshoot = 1.9f;

    /// <summary>How much of the way is done (mostly 0 to 1) after this share of the time.</summary>
    public static float At(this ClipCurve curve, float t) => curve switch
    {
        ClipCurve.Linear => t,
        ClipCurve.In => t * t,
        ClipCurve.Out => t * (2 - t),
        ClipCurve.Over => 1 + (t - 1) * (t - 1) * ((Overshoot + 1) * (t - 1) + Overshoot),
        ClipCurve.Wind => t * t * ((Overshoot + 1) * t - Overshoot),
        ClipCurve.Spring => 1 - MathF.Exp(-6 * t) * MathF.Cos(t * MathF.PI * 4.5f) * (1 - t),
        ClipCurve.Bounce => Bounce(t),
        ClipCurve.Hold => t < 1 ? 0 : 1,
        _ => t * t * (3 - 2 * t),
    };

    // Three hops, each half as long as the one before.
    static float Bounce(float t)
    {
        const float fall = 4 / 11f, first = 8 / 11f, second = 10 / 11f;
        const float strength = 1 / (fall * fall);
        return t switch
        {
            < fall => strength * t * t,
            < first => strength * Square(t - 6 / 11f) + .75f,
            < second => strength * Square(t - 9 / 11f) + .9375f,
            _ => strength * Square(t - 10.5f / 11) + .984375f,
        };
    }

    static float Square(float value) => value * value;
}
