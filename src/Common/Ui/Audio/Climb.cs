namespace Hopreel.Common.Ui.Audio;

/// <summary>Raises the pitch of a sound along a scale while the sound repeats quickly, for example when coins land one by one.</summary>
sealed class Climb
{
    /// <summary>Seconds without a repeat after which a sound starts at a low tone again.</summary>
    const float ResetSeconds = .4f;

    /// <summary>Number of low tones on which a series of quick repeats can start. Two series in a row never start on the same tone.</summary>
    const int StartToneCount = 3;

    const int HighestTone = 10,
        Wave = 4;

    // A pentatonic scale, as frequency ratios. Its tones fit together in any order and number, and fit the music of the map and of the slot machine.
    static readonly float[] tones = [1, 9 / 8f, 5 / 4f, 3 / 2f, 5 / 3f];

    readonly Dictionary<Clip, Run> runs = [];

    /// <summary>Returns the playback rate for the sound, which sets its pitch, and whether this is a quick repeat of the sound.</summary>
    public (float Rate, bool Follows) Next(Clip clip)
    {
        var run = runs.GetValueOrDefault(clip);
        double now = App.Clock.Now;
        bool follows = run.At > 0 && now - run.At < ResetSeconds;
        int begin = follows ? run.Begin : (run.Begin + App.Random.Range(1, StartToneCount)) % StartToneCount,
            step = follows ? run.Step + 1 : begin;
        runs[clip] = new(now, begin, step);
        // After the highest tone, the pitch goes a few tones down and up again.
        int tone = step <= HighestTone ? step : HighestTone - Wave + Math.Abs((step - HighestTone) % (2 * Wave) - Wave);
        return (tones[tone % tones.Length] * (1 << tone / tones.Length), follows);
    }

    readonly record struct Run(double At, int Begin, int Step);
}
