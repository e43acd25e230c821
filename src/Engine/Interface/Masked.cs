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
        if (!Mask.Active)
        {
            base.DrawChildren(painter);
            return;
        }
        var (canvas, reach, opacity) = (painter.Canvas, Reach, painter.Opacity);
        int saved = canvas.Save();
        if (CutsOut)
        {
            canvas.ClipRect(reach, SKClipOperation.Difference);
            DrawMasked(painter);
            canvas.RestoreToCount(saved);
            canvas.Save();
        }
        canvas.ClipRect(reach);
        canvas.SaveLayer();
        DrawMasked(painter);
        using var cut = new SKPaint { BlendMode = CutsOut ? SKBlendMode.DstOut : SKBlendMode.DstIn };
        canvas.SaveLayer(cut);
        painter.Opacity = 1;
        Mask.DrawTree(painter);
        painter.Opacity = opacity;
        canvas.RestoreToCount(saved);
    }

    void DrawMasked(Painter painter)
    {
        foreach (var child in Children)
            if (child != Mask) child.DrawTree(painter);
    }

    // With the outlines of letters. Layers as large as the window would take half a frame.
    SKRect Reach
    {
        get
        {
            const float overhang = 40;
            var place = Mask.LocalPosition;
            var reach = SKMatrix.CreateTranslation(place.X, -place.Y)
                .PreConcat(SKMatrix.CreateRotationDegrees(-Mask.Rotation))
                .PreConcat(SKMatrix.CreateScale(Mask.ScaleX, Mask.ScaleY)).MapRect(Mask.Bounds);
            reach.Inflate(overhang, overhang);
            return reach;
        }
    }
}
