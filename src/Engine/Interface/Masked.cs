using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Shows its children only where a mask covers them or, with <see cref="CutsOut"/>, only where the mask does not cover them. The mask is an ordinary object:
/// it can be moved, scaled, rotated and faded. Where the mask is partly transparent, such as at soft edges, the children are, too. While the mask is
/// inactive, the children are fully visible.
/// </summary>
public class Masked : SceneObject
{
    /// <summary>The object whose shape is the mask. Its colours do not matter.</summary>
    public required SceneObject Mask
    {
        get;
        init => field = Add(value);
    }

    /// <summary>Whether the mask hides what it covers, like a hole in the children.</summary>
    public bool CutsOut { get; set; }

    protected override void DrawChildren(Painter painter)
    {
        if (!Mask.Active)
        {
            base.DrawChildren(painter);
            return;
        }
        var (canvas, reach, opacity) = (painter.Canvas, MaskArea, painter.Opacity);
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
            if (child != Mask)
                child.DrawTree(painter);
    }

    // The area of the mask, with some space for the outlines of letters. The layers cover only this area, because layers as large as the window
    // would take half of the time for a frame.
    SKRect MaskArea
    {
        get
        {
            const float overhang = 40;
            var place = Mask.LocalPosition;
            var reach = SKMatrix
                .CreateTranslation(place.X, -place.Y)
                .PreConcat(SKMatrix.CreateRotationDegrees(-Mask.Rotation))
                .PreConcat(SKMatrix.CreateScale(Mask.ScaleX, Mask.ScaleY))
                .MapRect(Mask.Bounds);
            reach.Inflate(overhang, overhang);
            return reach;
        }
    }
}
