namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>An instrument: a few layers of sound that play every note together.</summary>
sealed class Instrument
{
    public required Layer[] Layers { get; init; }

    public float Volume { get; init; } = 1;

    /// <summary>Returns how many seconds a note of this length can be heard.</summary>
    public float Sounding(int pitch, float length) => Layers.Max(layer => layer.Sounding(length, Pitch.Hertz(pitch)));

    public float[] Render(int pitch, float length, float force)
    {
        var sound = new float[(int)(Sounding(pitch, length) * Clip.Rate)];
        foreach (var layer in Layers) layer.AddTo(sound, Pitch.Hertz(pitch), length, force);
        return sound;
    }
}
