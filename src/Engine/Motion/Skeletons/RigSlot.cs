using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>A place for a picture, attached to a bone.</summary>
/// <param name="Pivot">The point of the picture that lies on the bone, measured from the picture's upper left corner.</param>
sealed record RigSlot(int Bone, string Picture, Vector2 Pivot, SKColor Colour, float Opacity, RigMask? Mask);

/// <summary>
/// An outline that moves with a bone. Slots with this mask are visible only inside the outline, such as a rabbit that must not stick out below its hat.
/// </summary>
sealed record RigMask(int Bone, SKPath Outline);
