namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// Darkens everything behind a window. If one backdrop fades out while another one fades in, at the same steady speed, both together are always as dark as one.
/// </summary>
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
