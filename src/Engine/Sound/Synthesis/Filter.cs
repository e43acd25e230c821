/*
 * Filters samples one by one; each pass method advances the two state values through Step, so call
 * just one per sample.
 */
namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A low-pass, high-pass or band-pass filter. Its frequency can change while it is running, without clicks.</summary>
struct Filter
{
    float first,
        second,
        a1,
        a2,
        a3,
        damping;

    public Filter(float hertz, float sharpness = .7f) => SetFrequency(hertz, sharpness);

    /// <summary>
    /// Leaves first and second alone, so a running filter continues from its state.
    /// </summary>
    public void SetFrequency(float hertz, float sharpness = .7f)
    {
        // Without the upper limit, the tangent would grow without bound towards half the sample
        // rate.
        float g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10, Clip.SampleRate * .45f) / Clip.SampleRate);
        damping = 1 / sharpness;
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    public float LowPass(float sample)
    {
        Step(sample, out _, out float low);
        return low;
    }

    public float HighPass(float sample)
    {
        Step(sample, out float band, out float low);
        return sample - damping * band - low;
    }

    public float BandPass(float sample)
    {
        Step(sample, out float band, out _);
        // The factor keeps the gain at the set frequency at 1, whatever the sharpness.
        return damping * band;
    }

    void Step(float sample, out float band, out float low)
    {
        float v3 = sample - second;
        band = a1 * first + a2 * v3;
        low = second + a2 * first + a3 * v3;
        // Band and low need the old state, so it changes last.
        first = 2 * band - first;
        second = 2 * low - second;
    }
}
