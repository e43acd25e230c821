/*
 * Derives tilt and width from the clock plus a random phase, so that several flags move out of
 * step.
 */
namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Makes a flag wave in the wind.</summary>
sealed class Waving : Component
{
    readonly float start = App.Random.Range(0, MathF.Tau);

    protected override void OnUpdate()
    {
        float time = (float)App.Clock.Now + start;
        Object.Rotation = MathF.Sin(time * 1.7f) * 2.5f;
        // Stays between 0.94 and 1.06.
        Object.ScaleX = 1 + MathF.Sin(time * 3.1f) * .06f;
    }
}
