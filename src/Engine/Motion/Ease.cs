/*
 * Wraps a function of time in an object and builds many of the stock easings from a few base
 * curves. Reversed swaps the In and Out forms of a curve, and InThenOut joins the two. Static
 * fields are initialised from top to bottom, so a base must stand above the easings that use it,
 * and OutQuad above Default.
 */
namespace Hopreel.Engine.Motion;

/// <summary>An easing function: turns the share of time that has passed (0 to 1) into the share of the change. The result may overshoot 0 and 1.</summary>
public class Ease(Func<float, float> curve)
{
    /// <summary>
    /// Makes InBack dip below 0 first: at .5 it gives .25 * (1.35079 - 1.70158), about -.088.
    /// </summary>
    const float Overshoot = 1.70158f;

    public static readonly Ease Linear = new(t => t),
        Hold = new(t => t < 1 ? 0 : 1),
        InSine = new(t => 1 - MathF.Cos(t * MathF.PI / 2)),
        OutSine = new(t => MathF.Sin(t * MathF.PI / 2)),
        InOutSine = new(t => .5f - MathF.Cos(t * MathF.PI) / 2),
        InQuad = new(t => t * t),
        OutQuad = Reversed(InQuad),
        InOutQuad = InThenOut(InQuad),
        InCubic = new(t => t * t * t),
        OutCubic = Reversed(InCubic),
        InOutCubic = InThenOut(InCubic),
        InQuart = new(t => t * t * t * t),
        OutQuart = Reversed(InQuart),
        InOutQuart = InThenOut(InQuart),
        InQuint = new(t => t * t * t * t * t),
        OutQuint = Reversed(InQuint),
        InOutQuint = InThenOut(InQuint),
        InExpo = new(t => t <= 0 ? 0 : MathF.Pow(2, 10 * t - 10)),
        OutExpo = Reversed(InExpo),
        InOutExpo = InThenOut(InExpo),
        InCirc = new(t => 1 - MathF.Sqrt(1 - t * t)),
        OutCirc = Reversed(InCirc),
        InOutCirc = InThenOut(InCirc),
        InBack = new(t => t * t * ((Overshoot + 1) * t - Overshoot)),
        OutBack = Reversed(InBack),
        InOutBack = InThenOut(InBack),
        OutElastic = new(t => t is <= 0 or >= 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t * 10 - .75f) * MathF.Tau / 3) + 1),
        InElastic = Reversed(OutElastic),
        InOutElastic = InThenOut(InElastic),
        OutSpring = new(t => 1 - MathF.Exp(-6 * t) * MathF.Cos(t * MathF.PI * 4.5f) * (1 - t)),
        OutBounce = new(Bounce),
        InBounce = Reversed(OutBounce),
        InOutBounce = InThenOut(InBounce);

    /// <summary>The easing of tweens that do not set another one.</summary>
    public static readonly Ease Default = OutQuad;

    public float At(float time) => curve(time);

    /// <summary>
    /// Rotates the curve by half a turn about its middle: with InQuad, .25 gives 1 - .75 * .75 =
    /// .4375.
    /// </summary>
    static Ease Reversed(Ease ease) => new(t => 1 - ease.At(1 - t));

    /// <summary>
    /// Squeezes the curve into the first half and its reversal into the second: with InQuad, .75
    /// gives 1 - .25 / 2 = .875.
    /// </summary>
    static Ease InThenOut(Ease ease) => new(t => t < .5f ? ease.At(t * 2) / 2 : 1 - ease.At(2 - t * 2) / 2);

    static float Bounce(float t)
    {
        const float height = 7.5625f,
            width = 2.75f;
        // Each later arm first shifts t to the middle of its hop, and the second factor reads the
        // shifted t, so the product is a square.
        return t switch
        {
            < 1 / width => height * t * t,
            < 2 / width => height * (t -= 1.5f / width) * t + .75f,
            < 2.5f / width => height * (t -= 2.25f / width) * t + .9375f,
            _ => height * (t -= 2.625f / width) * t + .984375f,
        };
    }
}
