namespace Hopreel.Engine.Interface;

/// <summary>
/// Places its children by a rule. It is as large as they need until it is given a size, and may show a picture behind them.
/// Inactive children take no room; children that stretch with it stay as they are.
/// </summary>
public abstract class Layout : Image, ILayout
{
    readonly List<SceneObject> items = [];
    Insets padding;
    Anchor align = Anchor.Centre;
    Vector2 followed;
    bool isAsked, isArranging;

    protected Layout() => (Width, Height) = (0, 0);

    public Insets Padding
    {
        get => padding;
        set => Change(ref padding, value);
    }

    /// <summary>Where the children lie when there is more room than they need.</summary>
    public Anchor Align
    {
        get => align;
        set => Change(ref align, value);
    }

    protected bool FollowsWidth => Anchor.Min.X == Anchor.Max.X && Width == followed.X;

    protected bool FollowsHeight => Anchor.Min.Y == Anchor.Max.Y && Height == followed.Y;

    public override void AskForLayout()
    {
        if (isArranging) return;
        isAsked = true;
        App.AskForLayout(this);
        if (FollowsWidth || FollowsHeight) Parent?.AskForLayout();
    }

    /// <summary>Places the children now, instead of before the next drawing.</summary>
    public void Arrange()
    {
        if (!isAsked || isArranging || IsDestroyed) return;
        isAsked = false;
        isArranging = true;
        try
        {
            Collect();
            var edges = new Vector2(padding.Left + padding.Right, padding.Top + padding.Bottom);
            Follow(Measure(items) + edges);
            Place(items, Size - edges);
            // Those that were stretched have to place their own children anew.
            foreach (var item in items) (item as Layout)?.Arrange();
        }
        finally { isArranging = false; }
    }

    /// <summary>The room that the children need.</summary>
    protected abstract Vector2 Measure(List<SceneObject> items);

    /// <summary>Gives each child its place, and its size where the rule says so.</summary>
    protected abstract void Place(List<SceneObject> items, Vector2 room);

    /// <summary>Puts a child's upper left corner at a distance from the upper left corner within the padding, y down.</summary>
    protected void PlaceAt(SceneObject item, float x, float y)
    {
        var (size, own) = (item.Size, Size);
        item.LocalPosition = new(
            padding.Left + x + item.Pivot.X * size.X - Pivot.X * own.X,
            (1 - Pivot.Y) * own.Y - padding.Top - y - (1 - item.Pivot.Y) * size.Y);
    }

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        AskForLayout();
    }

    void Collect()
    {
        items.Clear();
        for (int i = 0; i < Children.Count; i++)
        {
            var child = Children[i];
            if (!child.Active || child.Anchor.Min != child.Anchor.Max) continue;
            var wish = child.Get<LayoutElement>();
            if (wish is { Ignore: true }) continue;
            (child as ILayout)?.Arrange();
            if (wish != null)
            {
                child.Width = Math.Max(wish.PreferredWidth >= 0 ? wish.PreferredWidth : child.Width, wish.MinWidth);
                child.Height = Math.Max(wish.PreferredHeight >= 0 ? wish.PreferredHeight : child.Height, wish.MinHeight);
            }
            items.Add(child);
        }
    }

    void Follow(Vector2 needed)
    {
        // Looked at here too, or the layout around it would fix the least size once and for all.
        if (Get<LayoutElement>() is { } wish) needed = Vector2.Max(needed, new(wish.MinWidth, wish.MinHeight));
        bool width = FollowsWidth, height = FollowsHeight;
        followed = needed;
        if (width) Width = needed.X;
        if (height) Height = needed.Y;
    }
}
