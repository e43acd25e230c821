namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A low-pass, high-pass or band-pass filter. Its frequency can change while it is running, without clicks.</summary>
struct Filter
{
    float first, second, a1, a2, a3, damping;

    public Filter(float hertz, float sharpness = .7f) => Move(hertz, sharpness);

    public void Move(float hertz, float sharpness = .7f)
    {
        float g = MathF.Tan(MathF.PI * Math.Clamp(hertz, 10, Clip.Rate * .45f) / Clip.Rate);
        damping = 1 / sharpness;
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    public float Low(float sample)
    {
        Step(sample, out _, out float low);
        return low;
    }

    public float High(float sample)
    {
        Step(sample, out float band, out float low);
        return sample - damping * band - low;
    }

    public float Band(float sample)
    {
        Step(sample, out float band, out _);
        return damping * band;
    }

    void Step(float sample, out float band, out float low)
    {
        float v3 = sample - second;
        band = a1 * first + a2 * v3;
        low = second + a2 * first + a3 * v3;
        first = 2 * band - first;
        second = 2 * low - second;
    }
}
