namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>An animation of a rig: keyframes that change the rig's set-up pose, which is its pose without any clip.</summary>
public sealed class RigClip
{
    /// <summary>Used in place of a clip that does not exist. It ends after one frame, so that code waiting for its end continues.</summary>
    internal static readonly RigClip Missing = new() { Length = 1 / 60f };

    /// <summary>In seconds.</summary>
    public required float Length { get; init; }

    /// <summary>Whether the clip repeats by default. The caller that plays it can override this.</summary>
    public bool Loops { get; init; }

    /// <summary>Seconds over which the previous pose blends into this clip. 0 for entrances, which have to start with their own first pose.</summary>
    public float BlendSeconds { get; init; }

    internal BoneKeys[] Bones { get; init; } = [];

    internal SlotKeys[] Slots { get; init; } = [];

    internal ClipEvent[] Events { get; init; } = [];
}

/// <summary>
/// The animated values of one bone. X and Y are added to Move, and give each axis its own easing: in a throw, the movement to the side
/// is even, but the movement up and down is not.
/// </summary>
readonly record struct BoneKeys(int Bone, ClipKeys? Move, ClipKeys? X, ClipKeys? Y, ClipKeys? Rotate, ClipKeys? Scale);

/// <summary>The animated values of one slot.</summary>
/// <param name="Orders">Changes of the slot's place in the drawing order. Null returns the slot to its original place.</param>
readonly record struct SlotKeys(int Slot, ClipKeys? Opacity, (float Time, float? Order)[] Orders, (float Time, string Picture)[] Pictures);

readonly record struct ClipEvent(float Time, string Name);
