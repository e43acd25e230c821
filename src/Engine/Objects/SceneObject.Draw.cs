using SkiaSharp;

namespace Hopreel.Engine.Objects;

/// <summary>Drawing: the object itself, then its children in order.</summary>
public partial class SceneObject
{
    /// <summary>Opacity of the object and everything below it, 0 to 1.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>Clips the children to the object's rectangle with this corner radius. Null: no clipping.</summary>
    public float? ClipRadius { get; set; }

    /// <summary>Whether to draw only the children in view. Saves time in a long list. Children may draw at most 80 units outside their rectangles.</summary>
    public bool CullsChildren { get; set; }

    /// <summary>
    /// Whether the object moves in steps of a quarter pixel if there is no graphics card. This saves time, because between two steps the pixels
    /// of the last frame are copied instead of drawn again. The steps are too small to be seen. For large objects that sway or tremble.
    /// </summary>
    public bool SnapsToQuarterPixels { get; init; }

    /// <summary>Draws the object itself, within <see cref="Bounds"/>.</summary>
    protected virtual void Draw(Painter painter) { }

    /// <summary>Draws the children, each over the one before.</summary>
    protected virtual void DrawChildren(Painter painter)
    {
        // Drawing never changes the tree, so this needs no copy of the list.
        for (int i = 0; i < children.Count; i++)
            if (!CullsChildren || children[i].IsInSight(painter.Canvas))
                children[i].DrawTree(painter);
    }

    internal void DrawTree(Painter painter)
    {
        if (!IsActiveInTree || Opacity <= 0 || ScaleX == 0 || ScaleY == 0)
            return;

        var canvas = painter.Canvas;
        int saved = canvas.Save();
        var (opacity, grey, bright) = (painter.Opacity, painter.IsGrey, painter.IsBright);
        painter.Opacity *= Math.Min(Opacity, 1);

        var place = SnapsToQuarterPixels ? painter.SnapPosition(LocalPosition) : LocalPosition;
        canvas.Translate(place.X, -place.Y);
        if (Rotation != 0)
            canvas.RotateDegrees(-Rotation);
        if (ScaleX != 1 || ScaleY != 1)
            canvas.Scale(ScaleX, ScaleY);

        try
        {
            Draw(painter);
            if (ClipRadius is { } radius)
                painter.Clip(Bounds, radius);
            DrawChildren(painter);
        }
        catch (Exception e)
        {
            App.Log.Error($"drawing of {this}", e);
        }

        (painter.Opacity, painter.IsGrey, painter.IsBright) = (opacity, grey, bright);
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
