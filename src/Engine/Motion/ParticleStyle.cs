using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>The shape in which particles start around their source. A ring is the edge of a circle.</summary>
public enum ParticleShape
{
    Point,
    Line,
    Circle,
    Ring,
    Rectangle,
}

/// <summary>
/// Settings of a particle effect. From each range (Min, Max), every particle gets a random value. Lengths are in canvas units.
/// </summary>
/// <param name="Pictures">Names of pictures. Each particle shows one of them, chosen at random.</param>
public sealed record ParticleStyle(params string[] Pictures)
{
    static readonly Ease whole = new(_ => 1),
        fading = new(life => Math.Min(1, Math.Min(life * 12, (1 - life) * 3)));

    /// <summary>Number of particles emitted at once when the effect starts.</summary>
    public int Burst { get; init; }

    /// <summary>Number of particles emitted per second.</summary>
    public float Rate { get; init; }

    /// <summary>Seconds during which particles are emitted. 0: without end.</summary>
    public float Duration { get; init; }

    /// <summary>Seconds that a particle exists.</summary>
    public (float Min, float Max) Lifetime { get; init; } = (.6f, 1);

    public ParticleShape Shape { get; init; }

    /// <summary>Width and height of the <see cref="Shape"/>.</summary>
    public Vector2 Area { get; init; }

    public (float Min, float Max) Speed { get; init; }

    /// <summary>Direction of flight in degrees: 0 is to the right, 90 up. Null: away from the middle of the shape.</summary>
    public float? Direction { get; init; }

    /// <summary>Angle in degrees over which the directions of flight are spread: half of it to each side of <see cref="Direction"/>.</summary>
    public float Spread { get; init; }

    /// <summary>Downward acceleration in units per second squared. Below 0, particles rise.</summary>
    public float Gravity { get; init; }

    /// <summary>Air resistance. 0: none. 5: a particle loses nine tenths of its speed within half a second.</summary>
    public float Drag { get; init; }

    /// <summary>How far particles sway to the left and right while they fly.</summary>
    public float Sway { get; init; }

    /// <summary>Length of the picture's longer side.</summary>
    public (float Min, float Max) Size { get; init; } = (24, 40);

    /// <summary>Factor for the size over a particle's life, from its start (0) to its end (1).</summary>
    public Ease Growth { get; init; } = whole;

    /// <summary>Opacity (0 to 1) over a particle's life, from its start (0) to its end (1).</summary>
    public Ease Opacity { get; init; } = fading;

    /// <summary>The possible tints. Each particle gets one of them, chosen at random.</summary>
    public SKColor[] Colours { get; init; } = [SKColors.White];

    /// <summary>The tint of every particle at the end of its life. Null: the tint does not change.</summary>
    public SKColor? EndColour { get; init; }

    /// <summary>Rotation speed in degrees per second. The direction of rotation is random.</summary>
    public (float Min, float Max) Spin { get; init; }

    /// <summary>Whether particles start at a random angle.</summary>
    public bool StartsAtRandomAngle { get; init; }

    /// <summary>Whether particles are rotated so that their right side points in the direction of flight.</summary>
    public bool FacesDirection { get; init; }

    /// <summary>How often per second a particle turns over completely, like a scrap of paper in the air.</summary>
    public float Flutter { get; init; }

    /// <summary>Whether particles brighten what is behind them (additive blending).</summary>
    public bool Glow { get; init; }

    /// <summary>
    /// Whether emitted particles are independent of their source. They then stay in place when the source moves, and fade normally when
    /// the source is destroyed.
    /// </summary>
    public bool InWorldSpace { get; init; }
}
