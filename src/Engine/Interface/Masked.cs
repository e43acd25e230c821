using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Shows what stands in it only where its mask covers it, or everywhere but there. The mask is an object like any other:
/// it is placed, moves, grows, turns and fades, and a picture keeps its edges in it. Inactive, it masks nothing.
/// </summary>
public class Masked : SceneObject
{
    /// <summary>Its own colours do not show.</summary>
    public required SceneObject Mask
    {
        get;
        init => field = Add(value);
    }

    /// <summary>Whether the mask is a hole.</summary>
    public bool CutsOut { get; set; }

    protected override void DrawChildren(Painter painter)
    {
        var canvas = painter.Canvas;
        canvas.SaveLayer();
        foreach (var child in Children)
            if (child != Mask) child.DrawTree(painter);
        if (Mask.Active)
        {
            using var cut = new SKPaint { BlendMode = CutsOut ? SKBlendMode.DstOut : SKBlendMode.DstIn };
            float opacity = painter.Opacity;
            painter.Opacity = 1;
            canvas.SaveLayer(cut);
            Mask.DrawTree(painter);
            canvas.Restore();
            painter.Opacity = opacity;
        }
        canvas.Restore();
    }
}
