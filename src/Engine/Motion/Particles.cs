using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>A particle effect: many small pictures that fly and fade. It starts whenever it becomes active, unless <see cref="WaitsForPlay"/> is set.</summary>
public sealed class Particles : SceneObject
{
    const float FullTurn = 360,
        SwaysPerSecond = .4f;

    static readonly PerRun<ParticleBatch> batches = new(() => new());

    readonly ParticleStyle style;
    readonly Picture[] pictures;
    Particle[] flying;
    int count;
    float emitted,
        due;
    Vector2 last;

    public Particles(ParticleStyle style, string? name = null)
        : this(style, name, new Particle[Math.Max(16, style.Burst)]) { }

    Particles(ParticleStyle style, string? name, Particle[] flying)
        : base(name)
    {
        this.style = style;
        this.flying = flying;
        pictures = [.. style.Pictures.Select(App.Art.Get)];
        (Width, Height) = (0, 0);
    }

    /// <summary>Whether new particles are being emitted.</summary>
    public bool IsEmitting { get; set; }

    /// <summary>Whether particles are still visible or still to be emitted.</summary>
    public bool IsPlaying => IsEmitting || count > 0;

    /// <summary>Whether the object destroys itself once the last particle is gone and it has no children left, or when it is hidden.</summary>
    public bool DestroysWhenDone { get; init; }

    /// <summary>Whether the effect starts only when <see cref="Play"/> is called, not when it becomes active.</summary>
    public bool WaitsForPlay { get; init; }

    /// <summary>Starts the effect again, together with all active effects below this object.</summary>
    public void Play()
    {
        Start();
        foreach (var below in GetAllInChildren<Particles>())
            if (below != this)
                below.Start();
    }

    protected override void OnEnable()
    {
        if (!WaitsForPlay)
            Start();
    }

    protected override void OnDisable()
    {
        IsEmitting = false;
        if (IsEnding())
            return;
        count = 0;
        // Otherwise a one-time effect that was hidden with its window would start again when the window opens the next time.
        if (DestroysWhenDone)
            Destroy();
    }

    protected override void OnDestroy()
    {
        // Particles in world space remain after their source is destroyed, so a new object is created that shows them until they have faded. It is
        // as transparent as the source was.
        if (!style.InWorldSpace || count == 0 || !App.Root.IsInScene)
            return;
        var remaining = new Particles(style, Name, flying)
        {
            count = count,
            DestroysWhenDone = true,
            WaitsForPlay = true,
        };
        for (SceneObject? at = this; at != null; at = at.Parent)
            remaining.Opacity *= at.Opacity;
        App.Root.Add(remaining);
    }

    protected override void OnUpdate()
    {
        float delta = App.Clock.Delta;
        Fly(delta);
        if (IsEmitting)
            Emit(delta);
        if (DestroysWhenDone && !IsPlaying && Children.Count == 0)
            Destroy();
    }

    protected override void Draw(Painter painter)
    {
        if (count == 0)
            return;
        int saved = painter.Canvas.Save();
        if (style.InWorldSpace)
            UseCanvasUnits(painter.Canvas);
        var batch = batches.Value;
        for (int i = 0; i < pictures.Length; i++)
        {
            float most = style.Size.Max / Math.Max(pictures[i].Width, pictures[i].Height);
            if (pictures[i].ImageFor(most * painter.PixelsPerUnit) is not { } image)
                continue;
            batch.Begin(image);
            for (int p = 0; p < count; p++)
                if (flying[p].PictureIndex == i)
                    Draw(in flying[p], batch, painter.Opacity);
            batch.Draw(painter.Canvas, style.Glow);
        }
        painter.Canvas.RestoreToCount(saved);
    }

    // Whether this object is being disabled because it or an object above it is being destroyed.
    bool IsEnding()
    {
        for (SceneObject? at = this; at != null; at = at.Parent)
            if (!at.IsInScene)
                return true;
        return false;
    }

    void Start()
    {
        (IsEmitting, emitted, due) = (style.Rate > 0, 0, 0);
        last = style.InWorldSpace ? ToCanvas(Vector2.Zero) : Vector2.Zero;
        // Spaces the burst evenly around the source, so that it looks full even with few particles.
        for (int i = 0; i < style.Burst; i++)
            Add(last, (i + App.Random.Value) / style.Burst);
    }

    void Fly(float delta)
    {
        float slowing = MathF.Exp(-style.Drag * delta);
        int left = 0;
        for (int i = 0; i < count; i++)
        {
            ref var particle = ref flying[i];
            particle.Age += delta;
            if (particle.Age >= particle.Lifetime)
                continue;
            particle.Velocity.Y -= style.Gravity * delta;
            particle.Velocity *= slowing;
            particle.Position += particle.Velocity * delta;
            particle.Angle = style.FacesDirection ? Degrees(particle.Velocity) : particle.Angle + particle.Spin * delta;
            // Closes gaps without changing the order of the particles, because overlapping ones would otherwise visibly change places.
            flying[left++] = particle;
        }
        count = left;
    }

    // Spreads the new particles over the distance that the source has moved since the last frame, so that they form an even trail.
    void Emit(float delta)
    {
        var here = style.InWorldSpace ? ToCanvas(Vector2.Zero) : Vector2.Zero;
        due += delta * style.Rate;
        int number = (int)due;
        due -= number;
        for (int i = 1; i <= number; i++)
            Add(Vector2.Lerp(last, here, i / (float)number), App.Random.Value);
        last = here;
        emitted += delta;
        if (style.Duration > 0 && emitted >= style.Duration)
            IsEmitting = false;
    }

    /// <param name="place">Position of the source.</param>
    /// <param name="turn">0 to 1. Determines the direction of flight and, in a line, circle or ring, where the particle starts.</param>
    void Add(Vector2 place, float turn)
    {
        if (count == flying.Length)
            Array.Resize(ref flying, count * 2);
        var random = App.Random;
        var about = FromShape(turn, random);
        float direction = style.Direction is { } middle
            ? middle + (turn - .5f) * style.Spread
            : random.Range(-.5f, .5f) * style.Spread + (about == Vector2.Zero ? turn * FullTurn : Degrees(about));
        var (sin, cos) = MathF.SinCos(direction * MathF.PI / 180);
        flying[count++] = new Particle
        {
            Position = place + about,
            Velocity = new Vector2(cos, sin) * Between(style.Speed, random),
            Lifetime = Between(style.Lifetime, random),
            Size = Between(style.Size, random),
            Angle = style.StartsAtRandomAngle ? random.Range(0, FullTurn) : 0,
            Spin = Between(style.Spin, random) * (random.Value < .5f ? -1 : 1),
            Phase = random.Value,
            Colour = style.Colours[random.Range(0, style.Colours.Length)],
            PictureIndex = random.Range(0, pictures.Length),
        };
    }

    Vector2 FromShape(float turn, RandomSource random)
    {
        var half = style.Area / 2;
        if (style.Shape == ParticleShape.Line)
            return new((turn * 2 - 1) * half.X, 0);
        if (style.Shape == ParticleShape.Rectangle)
            return new(random.Range(-half.X, half.X), random.Range(-half.Y, half.Y));
        if (style.Shape == ParticleShape.Point)
            return Vector2.Zero;
        var (sin, cos) = MathF.SinCos(turn * MathF.Tau);
        float from = style.Shape == ParticleShape.Ring ? 1 : MathF.Sqrt(random.Value);
        return new Vector2(cos, sin) * half * from;
    }

    void Draw(in Particle particle, ParticleBatch batch, float opacity)
    {
        float life = particle.Age / particle.Lifetime,
            phase = particle.Phase * MathF.Tau;
        float size = particle.Size * style.Growth.At(life);
        var colour = style.EndColour is { } end ? Tweens.LerpColour(particle.Colour, end, life) : particle.Colour;
        if (style.Flutter > 0)
        {
            // The more a fluttering particle is seen edge-on, the smaller and darker it is drawn.
            float face = MathF.Abs(MathF.Cos(phase + particle.Age * style.Flutter * MathF.Tau));
            size *= .45f + .55f * face;
            colour = Tweens.LerpColour(colour.WithAlpha(255), SKColors.Black, .35f * (1 - face)).WithAlpha(colour.Alpha);
        }
        var place = particle.Position;
        if (style.Sway > 0)
            place.X += style.Sway * MathF.Sin(phase + particle.Age * MathF.Tau * SwaysPerSecond);
        float shows = Math.Clamp(style.Opacity.At(life), 0, 1) * opacity;
        batch.Add(place, size, particle.Angle, colour.WithAlpha((byte)(colour.Alpha * shows + .5f)));
    }

    // Switches the canvas from this object's coordinates to canvas units, in which particles in world space are stored.
    void UseCanvasUnits(SKCanvas canvas)
    {
        var origin = FromCanvas(Vector2.Zero);
        var (right, up) = (FromCanvas(Vector2.UnitX) - origin, FromCanvas(Vector2.UnitY) - origin);
        canvas.Concat(new SKMatrix(right.X, -up.X, origin.X, -right.Y, up.Y, -origin.Y, 0, 0, 1));
    }

    static float Degrees(Vector2 way) => MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;

    static float Between((float Min, float Max) ends, RandomSource random) => ends.Max <= ends.Min ? ends.Min : random.Range(ends.Min, ends.Max);
}
