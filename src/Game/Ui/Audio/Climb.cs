namespace Hopreel.Game.Ui.Audio;

/// <summary>Sounds that follow themselves closely climb a scale, as coins do that land one by one.</summary>
sealed class Climb
{
    /// <summary>Seconds after which a sound begins anew at the bottom.</summary>
    const float Pause = .4f;

    const int Highest = 10;

    // Five tones to the octave: they suit each other, and both pieces of music, in whatever order and number they come.
    static readonly float[] tones = [1, 9 / 8f, 5 / 4f, 3 / 2f, 5 / 3f];

    readonly Dictionary<Clip, (double At, int Step)> last = [];

    /// <summary>How fast, and thereby how high, a sound is to be played now.</summary>
    public float Next(Clip clip)
    {
        double now = App.Clock.Now;
        int step = last.TryGetValue(clip, out var before) && now - before.At < Pause ? before.Step + 1 : 0;
        last[clip] = (now, step);
        // At the top it trills.
        int tone = step <= Highest ? step : Highest - (step - Highest) % 2;
        return tones[tone % tones.Length] * (1 << tone / tones.Length);
    }
}
