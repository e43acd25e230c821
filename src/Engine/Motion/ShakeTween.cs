namespace Hopreel.Engine.Motion;

/// <summary>Throws an object about its place, less and less. Several add up, and none leaves a trace.</summary>
sealed class ShakeTween(SceneObject target, float strength, float seconds) : Tween(target, seconds)
{
    const float SwingsPerSecond = 17;

    readonly float phase = App.Random.Range(0, MathF.Tau);
    Vector2 thrown;

    protected override void Set(float part)
    {
        float angle = phase + part * Length * SwingsPerSecond * MathF.Tau;
        // Two paces that never meet make it look like chance, on every frame rate.
        var place = new Vector2(MathF.Sin(angle), MathF.Cos(angle * .73f)) * (strength * (1 - part));
        target.Position += place - thrown;
        thrown = place;
    }
}
