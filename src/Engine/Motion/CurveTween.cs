namespace Hopreel.Engine.Motion;

/// <summary>Moves an object along a Bézier curve in world units, starting from its position when the tween begins.</summary>
sealed class CurveTween(SceneObject target, float seconds, Vector2[] places, bool faceDirection) : Tween(target, seconds)
{
    /// <summary>
    /// Distance from the object to two points on the curve, as a share of the whole curve. One point is behind the object and one ahead of it.
    /// The line between these points gives the direction of flight.
    /// </summary>
    const float Ahead = .01f;

    readonly Vector2[] curve = [default, .. places];

    protected override void Begin() => curve[0] = target.WorldPosition;

    protected override void Set(float part)
    {
        target.WorldPosition = Bezier.PointAt(part, curve);
        if (!faceDirection)
            return;
        var way = Bezier.PointAt(part + Ahead, curve) - Bezier.PointAt(part - Ahead, curve);
        target.Rotation = MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
    }
}
