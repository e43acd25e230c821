namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>A joint of a rig, placed against its parent; y points up, degrees run counter-clockwise.</summary>
sealed record RigBone(string Name, int Parent, Vector2 Place, float Rotation, Vector2 Scale)
{
    /// <summary>How far its loose end is, for a bone that lags behind and swings on by itself; 0 for a stiff one.</summary>
    public float SwayLength { get; init; }

    public float SwingsPerSecond { get; init; } = 3;

    /// <summary>Whether it hangs or floats as drawn, however its parents turn, such as a lantern in a hand.</summary>
    public bool IsUpright { get; init; }
}
