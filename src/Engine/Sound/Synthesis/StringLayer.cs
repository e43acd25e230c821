namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>The sound of a plucked string.</summary>
sealed class StringLayer : Layer
{
    const float MaxOvertoneHertz = 9000;

    /// <summary>Seconds until middle C has faded out. Higher notes fade sooner, lower ones later.</summary>
    public float Ringing { get; init; } = 1.5f;

    /// <summary>Where the string is plucked: 0.5 is its middle, which sounds round; near 0 is the bridge, which sounds thin.</summary>
    public float Place { get; init; } = .3f;

    /// <summary>How much sooner the overtones fade out. High for gut and nylon, low for steel.</summary>
    public float Softness { get; init; } = .15f;

    protected override float FadeOutSeconds(float hertz) => Ringing * MathF.Sqrt(Pitch.MiddleC / hertz);

    protected override void Generate(Span<float> sound, float hertz, float force)
    {
        float seconds = FadeOutSeconds(hertz);
        for (int n = 1; n <= 24 && n * hertz < MaxOvertoneHertz; n++)
        {
            float strength = MathF.Sin(n * MathF.PI * Place) / n * PureTone.OvertoneStrength(n, force);
            // The overtones of a real string are slightly higher than exact multiples, because the string is stiff.
            float stretched = n * MathF.Sqrt(1 + .00012f * n * n);
            PureTone.Add(sound, hertz * stretched, strength, seconds / (1 + Softness * (n - 1) * MathF.Sqrt(n)));
        }
    }
}
