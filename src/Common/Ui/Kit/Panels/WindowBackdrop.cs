namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>Darkens everything behind a window. While one backdrop fades out and another one fades in, both together are as dark as one of them.</summary>
public sealed class WindowBackdrop : ScreenOverlay
{
    public WindowBackdrop() => Colour = Styles.Backdrop;

    protected override void Draw(Painter painter)
    {
        float darkness = Colour.Alpha / (float)byte.MaxValue;
        painter.Opacity = (1 - MathF.Pow(1 - darkness, painter.Opacity)) / darkness;
        base.Draw(painter);
    }
}
