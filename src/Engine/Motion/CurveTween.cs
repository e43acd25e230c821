namespace Hopreel.Engine.Motion;

/// <summary>Takes an object along a Bézier curve through the world, from where it is when it begins.</summary>
sealed class CurveTween(SceneObject target, float seconds, Vector2[] places, bool turn) : Tween(target, seconds)
{
    /// <summary>How far ahead it looks for its direction.</summary>
    const float Ahead = .01f;

    readonly Vector2[] curve = [default, .. places];

    protected override void Begin() => curve[0] = target.WorldPosition;

    protected override void Set(float part)
    {
        target.WorldPosition = Bezier.At(part, curve);
        if (!turn) return;
        var way = Bezier.At(part + Ahead, curve) - Bezier.At(part - Ahead, curve);
        target.Rotation = MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
    }
}
