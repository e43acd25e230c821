namespace Hopreel.Engine.Motion;

/// <summary>Lets the loose end of a bone lag behind and swing on: ears, tails, ribbons. Its end hangs on a spring at its drawn place.</summary>
struct SkeletonSway
{
    const float StepLength = 1 / 120f, LongestTime = .25f, Damping = .28f, WidestAngle = .8f;

    Vector2 end, speed;

    /// <summary>Turns a bone's place about its joint, towards where its loose end is by now.</summary>
    public Matrix3x2 Swing(Matrix3x2 place, RigBone bone, float seconds, bool settle)
    {
        var joint = place.Translation;
        var rest = Vector2.Transform(new(0, -bone.SwayLength), place);
        if (settle || seconds > LongestTime)
        {
            end = rest;
            speed = Vector2.Zero;
        }

        float pull = MathF.Tau * bone.SwingsPerSecond;
        for (float left = seconds; left > 0 && seconds <= LongestTime; left -= StepLength)
        {
            float step = Math.Min(left, StepLength);
            speed += step * (pull * pull * (rest - end) - 2 * Damping * pull * speed);
            end += step * speed;
        }

        Vector2 drawn = rest - joint, swung = end - joint;
        // A quick rise leaves the end below the joint; it must bend then, not tip over.
        float along = Math.Max(Vector2.Dot(drawn, swung), .2f * drawn.LengthSquared());
        float angle = MathF.Atan2(drawn.X * swung.Y - drawn.Y * swung.X, along);
        return place * Matrix3x2.CreateRotation(Math.Clamp(angle, -WidestAngle, WidestAngle), joint);
    }
}
