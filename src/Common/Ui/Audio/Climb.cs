namespace Hopreel.Common.Ui.Audio;

/// <summary>Sounds that follow themselves closely climb a scale, as coins do that land one by one.</summary>
sealed class Climb
{
    /// <summary>Seconds after which a sound begins anew.</summary>
    const float Pause = .4f;

    /// <summary>It begins on one of the lowest tones, and on another one than the last time.</summary>
    const int Beginnings = 3;

    const int Highest = 10, Wave = 4;

    // Five tones to the octave: they suit each other, and both pieces of music, in whatever order and number they come.
    static readonly float[] tones = [1, 9 / 8f, 5 / 4f, 3 / 2f, 5 / 3f];

    readonly Dictionary<Clip, Run> runs = [];

    /// <summary>How fast, and thereby how high, a sound is to be played now, and whether it follows itself.</summary>
    public (float Rate, bool Follows) Next(Clip clip)
    {
        var run = runs.GetValueOrDefault(clip);
        double now = App.Clock.Now;
        bool follows = run.At > 0 && now - run.At < Pause;
        int begin = follows ? run.Begin : (run.Begin + App.Random.Range(1, Beginnings)) % Beginnings, step = follows ? run.Step + 1 : begin;
        runs[clip] = new(now, begin, step);
        // From the top it runs down a little and up again.
        int tone = step <= Highest ? step : Highest - Wave + Math.Abs((step - Highest) % (2 * Wave) - Wave);
        return (tones[tone % tones.Length] * (1 << tone / tones.Length), follows);
    }

    readonly record struct Run(double At, int Begin, int Step);
}
