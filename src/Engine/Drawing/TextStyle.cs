using SkiaSharp;

namespace Hopreel.Engine.Drawing;

public enum FontWeight
{
    Medium,
    Bold,
    Black,
}

/// <summary>How text looks. Sizes are in canvas units. Create variants with <c>with</c>.</summary>
public sealed record TextStyle(float Size = 40)
{
    public FontWeight Weight { get; init; } = FontWeight.Black;

    /// <summary>How far letters lean to the right, as a share of their height: 0 for upright, about .2 for italics.</summary>
    public float Slant { get; init; }

    public SKColor Colour { get; init; } = SKColors.White;

    /// <summary>If set, letters have a gradient from <see cref="Colour"/> at the top to this colour at the bottom.</summary>
    public SKColor? BottomColour { get; init; }

    public SKColor OutlineColour { get; init; } = new(0x4a, 0x1d, 0x12);

    /// <summary>How far the outline extends beyond the letters; 0 for none.</summary>
    public float Outline { get; init; }

    public SKColor ShadowColour { get; init; } = new(0x2a, 0x0d, 0x20, 0x80);

    /// <summary>How far the shadow falls below the text; 0 for none.</summary>
    public float Shadow { get; init; }
}
