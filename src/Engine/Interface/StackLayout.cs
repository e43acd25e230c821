namespace Hopreel.Engine.Interface;

/// <summary>Base class of <see cref="Row"/> and <see cref="Column"/>: places its children one after another.</summary>
public abstract class StackLayout(bool isVertical, float gap) : Layout
{
    bool stretch;

    /// <summary>The distance between two children.</summary>
    public float Gap
    {
        get => gap;
        set => Change(ref gap, value);
    }

    /// <summary>Whether children fill the whole height of a row, or the whole width of a column. Only works if that size has been set.</summary>
    public bool Stretch
    {
        get => stretch;
        set => Change(ref stretch, value);
    }

    bool HasGivenLength => isVertical ? !HasAutoHeight : !HasAutoWidth;

    bool HasGivenBreadth => isVertical ? !HasAutoWidth : !HasAutoHeight;

    protected override Vector2 Measure(List<SceneObject> items)
    {
        float length = gap * Math.Max(0, items.Count - 1),
            breadth = 0;
        foreach (var item in items)
        {
            length += Along(item.Size);
            breadth = Math.Max(breadth, Across(item.Size));
        }
        return isVertical ? new(breadth, length) : new(length, breadth);
    }

    protected override void Place(List<SceneObject> items, Vector2 room)
    {
        if (HasGivenLength)
            ShareLength(items, Along(room));
        if (stretch && HasGivenBreadth)
            foreach (var item in items)
                if (isVertical)
                    item.Width = room.X;
                else
                    item.Height = room.Y;

        float at = (Along(room) - Along(Measure(items))) * (isVertical ? 1 - Align.Min.Y : Align.Min.X);
        foreach (var item in items)
        {
            float beside = (Across(room) - Across(item.Size)) * (isVertical ? Align.Min.X : 1 - Align.Min.Y);
            PlaceAt(item, isVertical ? beside : at, isVertical ? at : beside);
            at += Along(item.Size) + gap;
        }
    }

    // Children with a Grow value get their minimum length, and share the length that is left.
    void ShareLength(List<SceneObject> items, float length)
    {
        float shares = 0,
            free = length - gap * (items.Count - 1);
        foreach (var item in items)
        {
            var wish = item.Get<LayoutElement>();
            shares += wish?.Grow ?? 0;
            free -= wish is { Grow: > 0 } ? MinLength(wish) : Along(item.Size);
        }
        if (shares == 0)
            return;
        foreach (var item in items)
        {
            if (item.Get<LayoutElement>() is not { Grow: > 0 } wish)
                continue;
            float share = MinLength(wish) + Math.Max(0, free) * wish.Grow / shares;
            if (isVertical)
                item.Height = share;
            else
                item.Width = share;
        }
    }

    float MinLength(LayoutElement wish) => isVertical ? 0 : wish.MinWidth;

    float Along(Vector2 size) => isVertical ? size.Y : size.X;

    float Across(Vector2 size) => isVertical ? size.X : size.Y;
}
