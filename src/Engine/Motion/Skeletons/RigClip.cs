namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>A named movement of a rig: what changes against its set-up pose.</summary>
public sealed class RigClip
{
    /// <summary>Stands in for a clip that is missing: over after one frame, so that whoever waits for its end goes on.</summary>
    internal static readonly RigClip Missing = new() { Length = 1 / 60f };

    public required float Length { get; init; }

    /// <summary>Whether it repeats when the caller does not say.</summary>
    public bool Loops { get; init; }

    /// <summary>Seconds in which it takes over from the pose before; 0 for entrances, which bring their own first pose.</summary>
    public float Fade { get; init; }

    internal BoneKeys[] Bones { get; init; } = [];

    internal SlotKeys[] Slots { get; init; } = [];

    internal ClipEvent[] Events { get; init; } = [];
}

/// <summary>X and Y come on top of Move: a throw is even in one and curved in the other.</summary>
readonly record struct BoneKeys(int Bone, ClipKeys? Move, ClipKeys? X, ClipKeys? Y, ClipKeys? Rotate, ClipKeys? Scale);

readonly record struct SlotKeys(int Slot, ClipKeys? Opacity, (float Time, float? Order)[] Orders, (float Time, string Picture)[] Pictures);

readonly record struct ClipEvent(float Time, string Name);
