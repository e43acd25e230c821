namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>The reverb of a room: a network of eight delay lines that feed back into each other.</summary>
sealed class Reverb
{
    static readonly int[] Lengths = [1187, 1459, 1747, 2017, 2339, 2677, 3001, 3361];

    readonly float[][] lines = [.. Lengths.Select(length => new float[length])];
    readonly int[] at = new int[Lengths.Length];
    readonly float[] damped = new float[Lengths.Length],
        fade;
    Filter lowCut = new(220);

    /// <param name="seconds">Time until an echo has faded out.</param>
    public Reverb(float seconds) => fade = [.. Lengths.Select(length => MathF.Pow(.001f, length / (seconds * Clip.SampleRate)))];

    /// <summary>Takes the next sample and returns the reverb for the left and the right channel.</summary>
    public (float Left, float Right) Next(float sample)
    {
        sample = lowCut.HighPass(sample);
        float sum = 0,
            left = 0,
            right = 0;
        for (int i = 0; i < lines.Length; i++)
        {
            // High frequencies fade first, because walls absorb them more.
            damped[i] += .55f * (lines[i][at[i]] * fade[i] - damped[i]);
            sum += damped[i];
            if (i % 2 == 0)
                left += (i & 2) == 0 ? damped[i] : -damped[i];
            else
                right += (i & 2) == 0 ? damped[i] : -damped[i];
        }
        sum *= 2f / lines.Length;
        for (int i = 0; i < lines.Length; i++)
        {
            lines[i][at[i]] = sample + damped[i] - sum;
            if (++at[i] == lines[i].Length)
                at[i] = 0;
        }
        return (left * .5f, right * .5f);
    }
}
