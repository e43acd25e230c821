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
        int saved = canvas.Save();
        if (Mask.Active && !CutsOut) canvas.ClipRect(Reach);
        canvas.SaveLayer();
        foreach (var child in Children)
            if (child != Mask) child.DrawTree(painter);
        if (Mask.Active) DrawMask(painter);
        canvas.RestoreToCount(saved);
    }

    void DrawMask(Painter painter)
    {
        using var cut = new SKPaint { BlendMode = CutsOut ? SKBlendMode.DstOut : SKBlendMode.DstIn };
        if (CutsOut) painter.Canvas.ClipRect(Reach);
        painter.Canvas.SaveLayer(cut);
        float opacity = painter.Opacity;
        painter.Opacity = 1;
        Mask.DrawTree(painter);
        painter.Opacity = opacity;
    }

    // However it is turned, and with the outlines of letters. Layers as large as the window would take half a frame.
    SKRect Reach
    {
        get
        {
            const float overhang = 40;
            var bounds = Mask.Bounds;
            var middle = FromCanvas(Mask.ToCanvas(new(bounds.MidX, -bounds.MidY)));
            float reach = Mask.Size.Length() / 2 * Math.Max(MathF.Abs(Mask.ScaleX), MathF.Abs(Mask.ScaleY)) + overhang;
            return new(middle.X - reach, -middle.Y - reach, middle.X + reach, -middle.Y + reach);
        }
    }
}
