namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>A bone of a rig. Its place and rotation are relative to its parent; y points up, degrees run counter-clockwise.</summary>
/// <param name="Parent">Index of the parent bone, -1 for a root.</param>
sealed record RigBone(string Name, int Parent, Vector2 Place, float Rotation, Vector2 Scale)
{
    /// <summary>
    /// Distance from the joint to the loose end, for a bone that swings when the character moves, such as an ear. Below 0 if the bone
    /// hangs down. 0 for a stiff bone.
    /// </summary>
    public float SwayLength { get; init; }

    public float SwingsPerSecond { get; init; } = 3;

    /// <summary>Whether the bone keeps its own direction when its parents turn, such as a lantern in a hand.</summary>
    public bool IsUpright { get; init; }
}
