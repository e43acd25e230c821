using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>One picture of a skeleton in its current pose, ready to draw.</summary>
public struct SkeletonSlot
{
    /// <summary>Name of the picture below content/art.</summary>
    public string Picture;

    /// <summary>Transforms the picture's coordinates (from its upper left corner) to those of the skeleton (from its pivot). In both, y points down.</summary>
    public SKMatrix Matrix;

    public SKColor Colour;

    public float Opacity;

    /// <summary>If set, the picture is visible only inside this outline, which is placed by <see cref="MaskMatrix"/>.</summary>
    public SKPath? Mask;

    public SKMatrix MaskMatrix;
}
