using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>One picture of a skeleton as it stands now, ready to draw.</summary>
public struct SkeletonSlot
{
    /// <summary>Name below content/art.</summary>
    public string Picture;

    /// <summary>From the picture's own units (upper left corner, y down) to the skeleton's root bone (y down).</summary>
    public SKMatrix Matrix;

    public SKColor Colour;

    public float Opacity;

    /// <summary>When set, the picture shows only inside this outline, which is placed by <see cref="MaskMatrix"/>.</summary>
    public SKPath? Mask;

    public SKMatrix MaskMatrix;
}
