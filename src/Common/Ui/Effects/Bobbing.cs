namespace Hopreel.Common.Ui.Effects;

/// <summary>Moves its object up and down, with a slight tilt.</summary>
public sealed class Bobbing : Component
{
    readonly float start = App.Random.Range(0, MathF.Tau);

    public float Reach { get; init; }
    public float Seconds { get; init; }

    protected override void OnUpdate()
    {
        float turn = (float)App.Clock.Now * MathF.Tau / Seconds + start;
        Object.Y = MathF.Sin(turn) * Reach;
        Object.Rotation = MathF.Sin(turn * .5f) * 2;
    }
}
