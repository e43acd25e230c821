using SkiaSharp;

namespace Hopreel.Engine.Objects;

/// <summary>Position and size: the object is a rectangle, anchored to its parent, and rotated and scaled around its pivot.</summary>
public partial class SceneObject
{
    float width = 100,
        height = 100;
    Anchor anchor = Anchor.Centre;

    /// <summary>Distance of the pivot from the anchor, in canvas units.</summary>
    public float X { get; set; }

    /// <inheritdoc cref="X"/>
    public float Y { get; set; }

    public Vector2 Position
    {
        get => new(X, Y);
        set => (X, Y) = (value.X, value.Y);
    }

    public Anchor Anchor
    {
        get => anchor;
        set
        {
            anchor = value;
            // Sets the size of a stretched side to 0. It is the difference from the anchored part of the parent, so the object now fills that part exactly.
            if (value.Min.X != value.Max.X)
                width = 0;
            if (value.Min.Y != value.Max.Y)
                height = 0;
            RequestLayout();
            RequestStretchedLayouts();
        }
    }

    /// <summary>
    /// The point of the object that its position refers to, and around which it is rotated and scaled:
    /// (0, 0) is the lower left corner, (1, 1) the upper right.
    /// </summary>
    public Vector2 Pivot { get; set; } = new(.5f, .5f);

    /// <summary>
    /// The object's width. If the anchor stretches the object horizontally, this is the difference from the width of the anchored part of the parent.
    /// A negative value then leaves a margin.
    /// </summary>
    public float Width
    {
        get => width;
        set => Resize(ref width, value);
    }

    /// <summary>
    /// The object's height. If the anchor stretches the object vertically, this is the difference from the height of the anchored part of the parent.
    /// A negative value then leaves a margin.
    /// </summary>
    public float Height
    {
        get => height;
        set => Resize(ref height, value);
    }

    /// <summary>The object's actual width and height, also if its anchor stretches it. The setter sets <see cref="Width"/> and <see cref="Height"/>.</summary>
    public Vector2 Size
    {
        get
        {
            var span = anchor.Max - anchor.Min;
            if (span == Vector2.Zero || Parent == null)
                return new(width, height);
            return Parent.Size * span + new Vector2(width, height);
        }
        set => (Width, Height) = (value.X, value.Y);
    }

    public float ScaleX { get; set; } = 1;

    public float ScaleY { get; set; } = 1;

    public float Scale
    {
        get => ScaleX;
        set => ScaleX = ScaleY = value;
    }

    /// <summary>In degrees, counter-clockwise.</summary>
    public float Rotation { get; set; }

    /// <summary>Distance of the object's pivot from the parent's pivot, whatever the anchor.</summary>
    public Vector2 LocalPosition
    {
        get => AnchorPoint + Position;
        set => Position = value - AnchorPoint;
    }

    /// <summary>Position on the canvas in world units. Comparable across windows and scenes.</summary>
    public Vector2 WorldPosition
    {
        get => (Parent?.ToCanvas(LocalPosition) ?? LocalPosition) / UnitsPerWorldUnit;
        set => LocalPosition = Parent?.FromCanvas(value * UnitsPerWorldUnit) ?? value * UnitsPerWorldUnit;
    }

    /// <summary>The object's rectangle, relative to its pivot. For drawing: y points down.</summary>
    public SKRect Bounds
    {
        get
        {
            var size = Size;
            return SKRect.Create(-Pivot.X * size.X, (Pivot.Y - 1) * size.Y, size.X, size.Y);
        }
    }

    /// <summary>Converts a point relative to this object's pivot to canvas units.</summary>
    public Vector2 ToCanvas(Vector2 point)
    {
        for (var at = this; at != null; at = at.Parent)
        {
            point *= new Vector2(at.ScaleX, at.ScaleY);
            if (at.Rotation != 0)
                point = Rotate(point, at.Rotation);
            point += at.LocalPosition;
        }
        return point;
    }

    /// <summary>Converts a point in canvas units to one relative to this object's pivot.</summary>
    public Vector2 FromCanvas(Vector2 point)
    {
        if (Parent != null)
            point = Parent.FromCanvas(point);
        point -= LocalPosition;
        if (Rotation != 0)
            point = Rotate(point, -Rotation);
        return new(ScaleX == 0 ? 0 : point.X / ScaleX, ScaleY == 0 ? 0 : point.Y / ScaleY);
    }

    /// <summary>Whether a canvas point lies within the object's rectangle.</summary>
    public virtual bool Contains(Vector2 canvasPoint)
    {
        var point = FromCanvas(canvasPoint);
        return Bounds.Contains(point.X, -point.Y);
    }

    /// <summary>If this object arranges its content, as layouts and labels do, makes it do so again before the next drawing.</summary>
    public virtual void RequestLayout() { }

    (Vector2 Scale, float Rotation) WorldScaleAndRotation
    {
        get
        {
            var scale = Vector2.One;
            float rotation = 0;
            for (var at = this; at != null; at = at.Parent)
            {
                scale *= new Vector2(at.ScaleX, at.ScaleY);
                rotation += at.Rotation;
            }
            return (scale, rotation);
        }
    }

    // The anchored point of the parent, measured from the parent's pivot.
    Vector2 AnchorPoint
    {
        get
        {
            if (Parent == null)
                return Vector2.Zero;
            var held = anchor.Min + (anchor.Max - anchor.Min) * Pivot;
            return held == Parent.Pivot ? Vector2.Zero : (held - Parent.Pivot) * Parent.Size;
        }
    }

    void Resize(ref float side, float value)
    {
        if (side == value)
            return;
        side = value;
        RequestLayout();
        RequestStretchedLayouts();
        Parent?.RequestLayout();
    }

    // Requests new layouts for all objects below that stretch with this one, because their sizes have changed too.
    void RequestStretchedLayouts()
    {
        for (int i = 0; i < children.Count; i++)
        {
            if (children[i].anchor.Min == children[i].anchor.Max)
                continue;
            children[i].RequestLayout();
            children[i].RequestStretchedLayouts();
        }
    }

    static Vector2 Rotate(Vector2 point, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new(point.X * cos - point.Y * sin, point.X * sin + point.Y * cos);
    }
}
