using SkiaSharp;

namespace Hopreel.Game.Ui.Windows;

/// <summary>Dims all that lies behind it and keeps touches from it, in a window of any shape.</summary>
public sealed class Curtain : SceneObject
{
    static readonly SKColor Dusk = new(0x1a, 0x0b, 0x3a, 0xb4);

    readonly SKColor colour;

    public Curtain(SKColor? colour = null)
    {
        this.colour = colour ?? Dusk;
        // More than any monitor shows beside the canvas.
        (Width, Height) = (8000, 5000);
        Touchable = true;
    }

    protected override void Draw(Painter painter) => painter.Canvas.DrawRect(Bounds, painter.Fill(colour));
}
