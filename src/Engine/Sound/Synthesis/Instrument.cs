namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>An instrument: a few layers of sound that play every note together.</summary>
sealed class Instrument
{
    public required Layer[] Layers { get; init; }

    public float Volume { get; init; } = 1;

    /// <summary>Returns how many seconds a note of this length can be heard.</summary>
    public float AudibleSeconds(int pitch, float length) => Layers.Max(layer => layer.AudibleSeconds(length, Pitch.Hertz(pitch)));

    public float[] Render(int pitch, float length, float force)
    {
        var sound = new float[(int)(AudibleSeconds(pitch, length) * Clip.SampleRate)];
        foreach (var layer in Layers)
            layer.AddTo(sound, Pitch.Hertz(pitch), length, force);
        return sound;
    }
}
