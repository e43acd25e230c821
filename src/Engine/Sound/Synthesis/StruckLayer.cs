namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Something hard that is struck and rings in a few tones at once: a bar of wood or metal, a bell, a skin.</summary>
sealed class StruckLayer : Layer
{
    public StruckLayer() => Rings = true;

    /// <summary>For each tone: its multiple of the note's pitch, its strength, and the seconds until it has died away.</summary>
    public required float[][] Tones { get; init; }

    /// <summary>Low bars ring longer than high ones. The seconds given hold for this pitch in hertz.</summary>
    public float RingsAsGivenAt { get; init; } = 523;

    protected override float OwnLength(float hertz) => Tones.Max(tone => tone[2]) * Stretch(hertz);

    protected override void Make(Span<float> sound, float hertz, float force)
    {
        foreach (var tone in Tones) Ring.Add(sound, hertz * tone[0], tone[1] * Ring.Brightness(tone[0], force), tone[2] * Stretch(hertz));
    }

    float Stretch(float hertz) => Math.Clamp(MathF.Sqrt(RingsAsGivenAt / hertz), .35f, 3);
}
