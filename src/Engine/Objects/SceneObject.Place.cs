using SkiaSharp;

namespace Hopreel.Engine.Objects;

/// <summary>Place and size: an anchored rectangle, turned and scaled about its pivot.</summary>
public partial class SceneObject
{
    float width = 100, height = 100;
    Anchor anchor = Anchor.Centre;

    /// <summary>Distance of the pivot from the anchor.</summary>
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
            // A stretched side measures what is added to the parent's; start by filling it exactly.
            if (value.Min.X != value.Max.X) width = 0;
            if (value.Min.Y != value.Max.Y) height = 0;
            AskForLayout();
            TellStretched();
        }
    }

    /// <summary>The point that is placed, turned and scaled about: (0, 0) lower left, (1, 1) upper right.</summary>
    public Vector2 Pivot { get; set; } = new(.5f, .5f);

    /// <summary>Own width; with a stretching anchor, what is added to the parent's span (negative for a margin).</summary>
    public float Width
    {
        get => width;
        set => Resize(ref width, value);
    }

    /// <inheritdoc cref="Width"/>
    public float Height
    {
        get => height;
        set => Resize(ref height, value);
    }

    /// <summary>The size as it comes out, with the parent's span added.</summary>
    public Vector2 Size
    {
        get
        {
            var span = anchor.Max - anchor.Min;
            if (span == Vector2.Zero || Parent == null) return new(width, height);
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

    /// <summary>Degrees, counter-clockwise.</summary>
    public float Rotation { get; set; }

    /// <summary>Distance of its pivot from the parent's pivot, whatever the anchor.</summary>
    public Vector2 LocalPosition
    {
        get => AnchorPoint + Position;
        set => Position = value - AnchorPoint;
    }

    /// <summary>Place on the canvas in world units, comparable across windows and scenes.</summary>
    public Vector2 WorldPosition
    {
        get => (Parent?.ToCanvas(LocalPosition) ?? LocalPosition) / UnitsPerWorldUnit;
        set => LocalPosition = Parent?.FromCanvas(value * UnitsPerWorldUnit) ?? value * UnitsPerWorldUnit;
    }

    /// <summary>Own rectangle about the pivot as it is drawn: y points down, as on every drawing surface.</summary>
    public SKRect Bounds
    {
        get
        {
            var size = Size;
            return SKRect.Create(-Pivot.X * size.X, (Pivot.Y - 1) * size.Y, size.X, size.Y);
        }
    }

    /// <summary>From a point about this object's pivot to canvas units.</summary>
    public Vector2 ToCanvas(Vector2 point)
    {
        for (var at = this; at != null; at = at.Parent)
        {
            point *= new Vector2(at.ScaleX, at.ScaleY);
            if (at.Rotation != 0) point = Turn(point, at.Rotation);
            point += at.LocalPosition;
        }
        return point;
    }

    /// <summary>From canvas units to a point about this object's pivot.</summary>
    public Vector2 FromCanvas(Vector2 point)
    {
        if (Parent != null) point = Parent.FromCanvas(point);
        point -= LocalPosition;
        if (Rotation != 0) point = Turn(point, -Rotation);
        return new(ScaleX == 0 ? 0 : point.X / ScaleX, ScaleY == 0 ? 0 : point.Y / ScaleY);
    }

    /// <summary>Whether a canvas point lies within the rectangle.</summary>
    public virtual bool Contains(Vector2 canvasPoint)
    {
        var point = FromCanvas(canvasPoint);
        return Bounds.Contains(point.X, -point.Y);
    }

    /// <summary>Asks the nearest layout above, or this object's own, to place its children again before the next drawing.</summary>
    public virtual void AskForLayout() { }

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
            if (Parent == null) return Vector2.Zero;
            var held = anchor.Min + (anchor.Max - anchor.Min) * Pivot;
            return held == Parent.Pivot ? Vector2.Zero : (held - Parent.Pivot) * Parent.Size;
        }
    }

    void Resize(ref float side, float value)
    {
        if (side == value) return;
        side = value;
        AskForLayout();
        TellStretched();
        Parent?.AskForLayout();
    }

    // What stretches with this rectangle, however deep, has a new size too.
    void TellStretched()
    {
        for (int i = 0; i < children.Count; i++)
        {
            if (children[i].anchor.Min == children[i].anchor.Max) continue;
            children[i].AskForLayout();
            children[i].TellStretched();
        }
    }

    static Vector2 Turn(Vector2 point, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new(point.X * cos - point.Y * sin, point.X * sin + point.Y * cos);
    }
}
