using SkiaSharp;

namespace Hopreel.Engine.Objects;

/// <summary>Drawing: the object itself, then its children in order.</summary>
public partial class SceneObject
{
    /// <summary>How much of it and of all below shows, 0 to 1.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>Whether children are cut off at the rectangle, with this corner radius; null lets them reach beyond.</summary>
    public float? ClipRadius { get; set; }

    /// <summary>Whether children out of sight are left out, as in a long list. They must not reach far beyond their rectangles.</summary>
    public bool SkipsUnseen { get; set; }

    /// <summary>
    /// Where the processor draws, it moves by quarters of a pixel, with all that stands in it. Nobody sees that, and what rests
    /// in between is only copied. For large things that sway or tremble.
    /// </summary>
    public bool MovesInSteps { get; init; }

    /// <summary>Draws the object itself within <see cref="Bounds"/>.</summary>
    protected virtual void Draw(Painter painter) { }

    /// <summary>Draws the children, each over the one before.</summary>
    protected virtual void DrawChildren(Painter painter)
    {
        // Drawing changes nothing in the tree, so the list can be walked as it is.
        for (int i = 0; i < children.Count; i++)
            if (!SkipsUnseen || children[i].IsInSight(painter.Canvas)) children[i].DrawTree(painter);
    }

    /// <summary>Draws what lies over the children.</summary>
    protected virtual void DrawAbove(Painter painter) { }

    internal void DrawTree(Painter painter)
    {
        if (!IsActive || Opacity <= 0 || ScaleX == 0 || ScaleY == 0) return;

        var canvas = painter.Canvas;
        int saved = canvas.Save();
        var (opacity, grey) = (painter.Opacity, painter.Grey);
        painter.Opacity *= Math.Min(Opacity, 1);

        var place = MovesInSteps ? painter.Step(LocalPosition) : LocalPosition;
        canvas.Translate(place.X, -place.Y);
        if (Rotation != 0) canvas.RotateDegrees(-Rotation);
        if (ScaleX != 1 || ScaleY != 1) canvas.Scale(ScaleX, ScaleY);

        try
        {
            Draw(painter);
            if (ClipRadius is { } radius) painter.Clip(Bounds, radius);
            DrawChildren(painter);
            DrawAbove(painter);
        }
        catch (Exception e) { App.Log.Error($"drawing of {this}", e); }

        (painter.Opacity, painter.Grey) = (opacity, grey);
        canvas.RestoreToCount(saved);
    }

    bool IsInSight(SKCanvas canvas)
    {
        const float overhang = 80;
        var (place, bounds) = (LocalPosition, Bounds);
        bounds.Offset(place.X, -place.Y);
        bounds.Inflate(overhang, overhang);
        return !canvas.QuickReject(bounds);
    }
}
