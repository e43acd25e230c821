namespace Hopreel.Engine.Motion;

/// <summary>
/// Shakes an object around its position, less and less. Several shakes can run at once, and the object ends where it would be without them.
/// </summary>
sealed class ShakeTween(SceneObject target, float strength, float seconds) : Tween(target, seconds)
{
    const float SwingsPerSecond = 17;

    readonly float phase = App.Random.Range(0, MathF.Tau);
    Vector2 lastOffset;

    protected override void Set(float part)
    {
        float angle = phase + part * Length * SwingsPerSecond * MathF.Tau;
        // The two axes swing at different speeds, which looks random at any frame rate.
        var offset = new Vector2(MathF.Sin(angle), MathF.Cos(angle * .73f)) * (strength * (1 - part));
        target.Position += offset - lastOffset;
        lastOffset = offset;
    }
}
