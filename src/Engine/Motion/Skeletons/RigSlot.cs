using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>A picture on a bone.</summary>
/// <param name="Pivot">The point of the picture that lies on the bone, from its upper left corner.</param>
sealed record RigSlot(int Bone, string Picture, Vector2 Pivot, SKColor Colour, float Opacity, RigMask? Mask);

/// <summary>An outline that moves with a bone. Slots behind it show only inside: a rabbit does not stick out below its hat.</summary>
sealed record RigMask(int Bone, SKPath Outline);
