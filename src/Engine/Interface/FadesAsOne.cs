using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>What stands in it fades like a single picture: nothing shines through what covers it. That takes a layer as large as what is seen of it.</summary>
public sealed class FadesAsOne(string name) : SceneObject(name)
{
    protected override void DrawChildren(Painter painter)
    {
        if (painter.Opacity >= 1)
        {
            base.DrawChildren(painter);
            return;
        }
        using var faded = new SKPaint { Color = painter.Fade(SKColors.White) };
        painter.Canvas.SaveLayer(faded);
        painter.Opacity = 1;
        base.DrawChildren(painter);
    }
}
