using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>Where particles leave, about their source.</summary>
public enum ParticleShape { Point, Line, Circle, Ring, Rectangle }

/// <summary>How particles look, leave and fly. Of each pair of numbers, a particle takes one in between. Lengths are canvas units.</summary>
/// <param name="Pictures">Each particle shows one of them.</param>
public sealed record ParticleStyle(params string[] Pictures)
{
    static readonly Ease
        whole = new(_ => 1),
        fading = new(life => Math.Min(1, Math.Min(life * 12, (1 - life) * 3)));

    /// <summary>How many leave at once when it begins to play.</summary>
    public int Burst { get; init; }

    /// <summary>How many leave each second.</summary>
    public float Rate { get; init; }

    /// <summary>Seconds for which they leave; without end when it is 0.</summary>
    public float Duration { get; init; }

    public (float Min, float Max) Life { get; init; } = (.6f, 1);

    public ParticleShape Shape { get; init; }

    /// <summary>Width and height of the shape.</summary>
    public Vector2 Area { get; init; }

    public (float Min, float Max) Speed { get; init; }

    /// <summary>Degrees: 0 flies to the right, 90 up. Without one, they fly away from the middle.</summary>
    public float? Direction { get; init; }

    /// <summary>Degrees about the direction.</summary>
    public float Spread { get; init; }

    /// <summary>How much faster they fall each second; below 0 they rise.</summary>
    public float Gravity { get; init; }

    /// <summary>How quickly the air slows them: 0 not at all, 5 within moments.</summary>
    public float Drag { get; init; }

    /// <summary>How far they sway to and fro.</summary>
    public float Sway { get; init; }

    /// <summary>The longer side of a picture.</summary>
    public (float Min, float Max) Size { get; init; } = (24, 40);

    /// <summary>The size from the beginning (0) to the end (1) of a life, as a share.</summary>
    public Ease Growth { get; init; } = whole;

    /// <summary>How much shows from the beginning to the end of a life.</summary>
    public Ease Opacity { get; init; } = fading;

    /// <summary>Each particle is tinted with one of them.</summary>
    public SKColor[] Colours { get; init; } = [SKColors.White];

    /// <summary>The tint that each one ends in, if it changes.</summary>
    public SKColor? LastColour { get; init; }

    /// <summary>Degrees a second, either way.</summary>
    public (float Min, float Max) Spin { get; init; }

    /// <summary>Whether they begin at any angle.</summary>
    public bool Turned { get; init; }

    /// <summary>Whether their right side leads.</summary>
    public bool Leading { get; init; }

    /// <summary>How often a second they turn over, like paper in the air.</summary>
    public float Flutter { get; init; }

    /// <summary>Adds their light to what lies behind.</summary>
    public bool Glow { get; init; }

    /// <summary>Whether they stay behind when their source moves on, and outlive it.</summary>
    public bool InWorld { get; init; }
}
