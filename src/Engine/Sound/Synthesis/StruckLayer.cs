namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>The sound of something hard that is struck and rings in several tones at once: a bar of wood or metal, a bell, a drum.</summary>
sealed class StruckLayer : Layer
{
    public StruckLayer() => Rings = true;

    /// <summary>For each tone: its frequency as a multiple of the note's, its strength, and the seconds until it has faded out.</summary>
    public required float[][] Tones { get; init; }

    /// <summary>Frequency in hertz of the note that rings exactly as long as <see cref="Tones"/> says. Lower notes ring longer, higher ones shorter.</summary>
    public float RingsAsGivenAt { get; init; } = 523;

    protected override float FadeOutSeconds(float hertz) => Tones.Max(tone => tone[2]) * Stretch(hertz);

    protected override void Generate(Span<float> sound, float hertz, float force)
    {
        foreach (var tone in Tones)
            PureTone.Add(sound, hertz * tone[0], tone[1] * PureTone.OvertoneStrength(tone[0], force), tone[2] * Stretch(hertz));
    }

    float Stretch(float hertz) => Math.Clamp(MathF.Sqrt(RingsAsGivenAt / hertz), .35f, 3);
}
