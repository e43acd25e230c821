using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>Covers the whole visible stage, whatever the overlay's own position and size. Blocks touches of the objects behind it, and reports taps.</summary>
public class ScreenOverlay : SceneObject, IPressable
{
    public ScreenOverlay()
    {
        Anchor = Anchor.Fill;
        Touchable = true;
    }

    public event Action? Tapped;

    public SKColor Colour { get; set; }

    public override bool Contains(Vector2 canvasPoint) => true;

    void IPressable.Press(Touch touch) { }

    void IPressable.Release(Touch touch) { }

    void IPressable.Click(Touch touch) => Tapped.Raise();

    protected override void Draw(Painter painter)
    {
        if (Colour.Alpha > 0)
            painter.Canvas.DrawPaint(painter.Fill(Colour));
    }
}
