namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Adds pure tones (sine waves) that fade out.</summary>
static class PureTone
{
    /// <summary>Adds one tone to a sound, until it cannot be heard any more.</summary>
    /// <param name="seconds">Time until the tone has faded out.</param>
    public static void Add(Span<float> sound, float hertz, float strength, float seconds)
    {
        if (hertz > Clip.SampleRate * .42f)
            return;
        int frames = Math.Min(sound.Length, (int)(seconds * Clip.SampleRate));
        double turn = Math.Tau * hertz / Clip.SampleRate,
            fade = Math.Pow(.001, 1 / (seconds * Clip.SampleRate));
        double before = 0,
            now = Math.Sin(turn) * strength * fade;
        double a = 2 * Math.Cos(turn) * fade,
            b = -fade * fade;
        for (int i = 0; i < frames; i++)
        {
            sound[i] += (float)before;
            (before, now) = (now, a * now + b * before);
        }
    }

    /// <summary>Returns the strength of an overtone for a note of this force (0 to 1). Soft notes have weaker overtones.</summary>
    /// <param name="multiple">The overtone's frequency as a multiple of the note's.</param>
    public static float OvertoneStrength(float multiple, float force) => MathF.Pow(Math.Min(force + .3f, 1.2f), .6f * MathF.Log2(Math.Max(multiple, 1)));
}
