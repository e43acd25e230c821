namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>Makes the loose end of a bone, such as an ear or a tail, lag behind and swing. A spring pulls the end to its position in the clip.</summary>
struct SkeletonSway
{
    const float MaxStepSeconds = .25f,
        Bounce = .72f,
        MaxAngle = .8f;

    Spring x,
        y;

    /// <summary>Returns the bone's transform, turned around the joint so that the bone points to its swinging end.</summary>
    /// <param name="place">The bone's transform without swinging.</param>
    /// <param name="settle">Whether to stop the swinging, because the pose has jumped.</param>
    public Matrix3x2 Swing(Matrix3x2 place, RigBone bone, float seconds, bool settle)
    {
        var joint = place.Translation;
        var rest = Vector2.Transform(new(0, -bone.SwayLength), place);
        if (settle || seconds > MaxStepSeconds)
            (x, y) = (new(rest.X), new(rest.Y));
        x.Step(rest.X, 1 / bone.SwingsPerSecond, Bounce, seconds);
        y.Step(rest.Y, 1 / bone.SwingsPerSecond, Bounce, seconds);

        Vector2 drawn = rest - joint,
            swung = new Vector2(x.Value, y.Value) - joint;
        // Keeps the angle below 90 degrees, because a joint that rises quickly can pass the loose end. The bone must then bend, not turn upside down.
        float along = Math.Max(Vector2.Dot(drawn, swung), .2f * drawn.LengthSquared());
        float angle = MathF.Atan2(drawn.X * swung.Y - drawn.Y * swung.X, along);
        return place * Matrix3x2.CreateRotation(Math.Clamp(angle, -MaxAngle, MaxAngle), joint);
    }
}
