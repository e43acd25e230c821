using System.Numerics;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Places its active children by a rule, before the next drawing after something changed. Children are placed by their
/// own size; one that stretches to this layout is left alone, as a background is.
/// </summary>
public abstract class Layout : SceneObject, ILayout
{
    readonly List<SceneObject> placed = [];

    /// <summary>Room between children.</summary>
    public float Gap { get; init; }

    /// <summary>Room around them: left, top, right and bottom.</summary>
    public (float Left, float Top, float Right, float Bottom) Padding { get; init; }

    /// <summary>Where the children gather when there is room left.</summary>
    public Anchor Align { get; init; } = Anchor.Centre;

    /// <summary>Whether it is as large as its children need.</summary>
    public bool FitsContent { get; init; } = true;

    int ILayout.Depth
    {
        get
        {
            int depth = 0;
            for (var at = Parent; at != null; at = at.Parent) depth++;
            return depth;
        }
    }

    public override void AskForLayout()
    {
        if (!arranging) App.AskForLayout(this);
    }

    bool arranging;

    /// <summary>Places the children now.</summary>
    public void Arrange()
    {
        if (IsDestroyed) return;
        arranging = true;
        placed.Clear();
        foreach (var child in Children)
        {
            (child as ILayout)?.Arrange();
            if (child.Active && child.Anchor.Min == child.Anchor.Max) placed.Add(child);
        }
        var needed = Measure(placed);
        var size = needed + new Vector2(Padding.Left + Padding.Right, Padding.Top + Padding.Bottom);
        bool grew = FitsContent && Fit(size);
        var free = Size - size;
        // The upper left corner of the children's room, from this layout's middle.
        var corner = new Vector2(
            -Size.X / 2 + Padding.Left + free.X * Align.Min.X,
            Size.Y / 2 - Padding.Top - free.Y * (1 - Align.Min.Y));
        Place(placed, corner, needed);
        arranging = false;
        if (grew) Parent?.AskForLayout();
    }

    protected abstract Vector2 Measure(List<SceneObject> children);

    protected abstract void Place(List<SceneObject> children, Vector2 corner, Vector2 room);

    /// <summary>Puts a child's upper left corner at a point, measured from this layout's middle.</summary>
    protected static void PlaceAt(SceneObject child, float left, float top)
    {
        if (child.Anchor != Anchor.Centre) child.Anchor = Anchor.Centre;
        var size = SizeOf(child);
        child.Position = new(left + size.X * child.Pivot.X, top - size.Y * (1 - child.Pivot.Y));
    }

    protected static Vector2 SizeOf(SceneObject child) => child.Size * new Vector2(MathF.Abs(child.ScaleX), MathF.Abs(child.ScaleY));

    bool Fit(Vector2 size)
    {
        var before = (Width, Height);
        if (Anchor.Min.X == Anchor.Max.X) Width = size.X;
        if (Anchor.Min.Y == Anchor.Max.Y) Height = size.Y;
        return before != (Width, Height);
    }
}
