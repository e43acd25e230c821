namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>Lets the loose end of a bone lag behind and swing on: ears, tails, ribbons. Its end hangs on a spring at its drawn place.</summary>
struct SkeletonSway
{
    const float LongestTime = .25f, Bounce = .72f, WidestAngle = .8f;

    Spring x, y;

    /// <summary>Turns a bone's place about its joint, towards where its loose end is by now.</summary>
    public Matrix3x2 Swing(Matrix3x2 place, RigBone bone, float seconds, bool settle)
    {
        var joint = place.Translation;
        var rest = Vector2.Transform(new(0, -bone.SwayLength), place);
        if (settle || seconds > LongestTime) (x, y) = (new(rest.X), new(rest.Y));
        x.Step(rest.X, 1 / bone.SwingsPerSecond, Bounce, seconds);
        y.Step(rest.Y, 1 / bone.SwingsPerSecond, Bounce, seconds);

        Vector2 drawn = rest - joint, swung = new Vector2(x.Value, y.Value) - joint;
        // A quick rise leaves the end below the joint; it must bend then, not tip over.
        float along = Math.Max(Vector2.Dot(drawn, swung), .2f * drawn.LengthSquared());
        float angle = MathF.Atan2(drawn.X * swung.Y - drawn.Y * swung.X, along);
        return place * Matrix3x2.CreateRotation(Math.Clamp(angle, -WidestAngle, WidestAngle), joint);
    }
}
