using SkiaSharp;

namespace Hopreel.Common.Ui.Kit;

/// <summary>The styles of text: light with a dark outline on coloured ground, plain brown on paper.</summary>
public static class Styles
{
    static readonly SKColor missing = new(0xff, 0x8a, 0x8a);

    public static readonly SKColor Brown = new(0x4a, 0x1d, 0x12),
        Cream = new(0xff, 0xf1, 0xda),
        Night = new(0x24, 0x12, 0x4f);

    /// <summary>The transparent colour that darkens the map behind a window.</summary>
    public static readonly SKColor Backdrop = new(0x1a, 0x0b, 0x3a, 0xb4);

    /// <summary>The style of the game's name and other very large text.</summary>
    public static readonly TextStyle Logo = new(118)
    {
        Colour = new(0xff, 0xf3, 0xa8),
        BottomColour = new(0xff, 0x9d, 0x14),
        OutlineColour = Brown,
        Outline = 11,
        Shadow = 8,
    };

    public static readonly TextStyle Title = Logo with { Size = 66, Outline = 8, Shadow = 5 };

    public static readonly TextStyle Gold = Logo with { Size = 48, Outline = 6, Shadow = 4 };

    public static readonly TextStyle Button = new(50)
    {
        Colour = SKColors.White,
        BottomColour = Cream,
        OutlineColour = Brown,
        Outline = 6,
        Shadow = 4,
    };

    public static readonly TextStyle SmallButton = Button with { Size = 38, Outline = 5, Shadow = 3 };

    /// <summary>The style of numbers on dark counters.</summary>
    public static readonly TextStyle Number = new(38)
    {
        Colour = SKColors.White,
        OutlineColour = Night,
        Outline = 3,
    };

    /// <summary>The style of small text directly on the map.</summary>
    public static readonly TextStyle Tag = new(30)
    {
        Weight = FontWeight.Black,
        Colour = Cream,
        OutlineColour = Brown,
        Outline = 4,
    };

    public static readonly TextStyle Body = new(40) { Weight = FontWeight.Bold, Colour = Brown };

    public static readonly TextStyle Small = new(30) { Weight = FontWeight.Bold, Colour = new(0x8a, 0x52, 0x32) };

    /// <summary>Returns the same style in red, for a price that the player cannot pay or for something that runs out.</summary>
    public static TextStyle InRed(TextStyle usual) => usual with { Colour = missing, BottomColour = missing };
}
