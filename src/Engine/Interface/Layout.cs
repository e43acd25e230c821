namespace Hopreel.Engine.Interface;

/// <summary>
/// Base class of objects that place their children by a rule, such as rows and grids. A layout is as large as its children need until it is given
/// a size, and may show a picture behind them. Inactive children take no space. Children with a stretching anchor are not placed.
/// </summary>
public abstract class Layout : Image, ILayout
{
    readonly List<SceneObject> items = [];
    Insets padding;
    Anchor align = Anchor.Centre;
    Vector2 autoSize;
    bool isRequested,
        isArranging;

    protected Layout() => (Width, Height) = (0, 0);

    public Insets Padding
    {
        get => padding;
        set => Change(ref padding, value);
    }

    /// <summary>Where the children are placed if there is more space than they need.</summary>
    public Anchor Align
    {
        get => align;
        set => Change(ref align, value);
    }

    /// <summary>Whether the layout is as wide as its children need, because no other width has been set.</summary>
    protected bool HasAutoWidth => Anchor.Min.X == Anchor.Max.X && Width == autoSize.X;

    /// <summary>Whether the layout is as high as its children need, because no other height has been set.</summary>
    protected bool HasAutoHeight => Anchor.Min.Y == Anchor.Max.Y && Height == autoSize.Y;

    public override void RequestLayout()
    {
        if (isArranging)
            return;
        isRequested = true;
        App.RequestLayout(this);
        if (HasAutoWidth || HasAutoHeight)
            Parent?.RequestLayout();
    }

    /// <summary>Places the children now, instead of before the next drawing.</summary>
    public void Arrange()
    {
        if (!isRequested || isArranging || IsDestroyed)
            return;
        isRequested = false;
        isArranging = true;
        try
        {
            Collect();
            var edges = new Vector2(padding.Left + padding.Right, padding.Top + padding.Bottom);
            FitToChildren(Measure(items) + edges);
            Place(items, Size - edges);
            // Children that have been stretched must place their own children again.
            foreach (var item in items)
                (item as Layout)?.Arrange();
        }
        finally
        {
            isArranging = false;
        }
    }

    /// <summary>Returns the size that the children need.</summary>
    protected abstract Vector2 Measure(List<SceneObject> items);

    /// <summary>Places each child within the given size, and resizes it if the layout's rule requires that.</summary>
    protected abstract void Place(List<SceneObject> items, Vector2 room);

    /// <summary>Places a child by its upper left corner, measured from the upper left corner inside the padding. Here, y points down.</summary>
    protected void PlaceAt(SceneObject item, float x, float y)
    {
        var (size, own) = (item.Size, Size);
        item.LocalPosition = new(
            padding.Left + x + item.Pivot.X * size.X - Pivot.X * own.X,
            (1 - Pivot.Y) * own.Y - padding.Top - y - (1 - item.Pivot.Y) * size.Y
        );
    }

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        RequestLayout();
    }

    void Collect()
    {
        items.Clear();
        for (int i = 0; i < Children.Count; i++)
        {
            var child = Children[i];
            if (!child.Active || child.Anchor.Min != child.Anchor.Max)
                continue;
            var wish = child.Get<LayoutElement>();
            if (wish is { Ignore: true })
                continue;
            (child as ILayout)?.Arrange();
            if (wish != null)
                child.Width = Math.Max(child.Width, wish.MinWidth);
            items.Add(child);
        }
    }

    void FitToChildren(Vector2 needed)
    {
        // Applies this layout's minimum width here, too. If only the outer layout applied it, this layout would treat it as a width set by other code,
        // and would no longer adapt to its children.
        if (Get<LayoutElement>() is { } wish)
            needed.X = Math.Max(needed.X, wish.MinWidth);
        bool width = HasAutoWidth,
            height = HasAutoHeight;
        // NaN marks a size that other code has set. Otherwise a row that its children fill exactly would seem to be as wide as they need.
        autoSize = new(width ? needed.X : float.NaN, height ? needed.Y : float.NaN);
        if (width)
            Width = needed.X;
        if (height)
            Height = needed.Y;
    }
}
