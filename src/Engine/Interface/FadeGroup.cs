using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Fades its children together, like a single picture: covered objects do not show through the ones in front of them.
/// Fading needs an extra layer as large as the visible area.
/// </summary>
public sealed class FadeGroup(string name) : SceneObject(name)
{
    protected override void DrawChildren(Painter painter)
    {
        if (painter.Opacity >= 1)
        {
            base.DrawChildren(painter);
            return;
        }
        using var faded = new SKPaint { Color = painter.ApplyOpacity(SKColors.White) };
        painter.Canvas.SaveLayer(faded);
        painter.Opacity = 1;
        base.DrawChildren(painter);
    }
}
