namespace Hopreel.Engine.Interface;

/// <summary>Places its children in cells of equal size, row by row.</summary>
/// <param name="columns">Number of cells in a row; 0 for as many as fit the grid's width, or for a single row if no width has been set.</param>
public class Grid(int columns = 0, float gap = 0) : Layout
{
    Vector2 gaps = new(gap),
        cell;

    /// <summary>The horizontal and the vertical distance between cells.</summary>
    public Vector2 Gaps
    {
        get => gaps;
        set => Change(ref gaps, value);
    }

    /// <summary>Size of a cell. If the width or height is 0, cells are as wide or high as the largest child.</summary>
    public Vector2 CellSize
    {
        get => cell;
        set => Change(ref cell, value);
    }

    protected override Vector2 Measure(List<SceneObject> items) => TotalSize(CellSizeFor(items), items.Count);

    protected override void Place(List<SceneObject> items, Vector2 room)
    {
        var size = CellSizeFor(items);
        int across = ColumnsFor(size, items.Count);
        var start = (room - TotalSize(size, items.Count)) * new Vector2(Align.Min.X, 1 - Align.Min.Y);
        for (int i = 0; i < items.Count; i++)
        {
            var corner = start + new Vector2(i % across, i / across) * (size + gaps) + (size - items[i].Size) / 2;
            PlaceAt(items[i], corner.X, corner.Y);
        }
    }

    Vector2 CellSizeFor(List<SceneObject> items)
    {
        var largest = Vector2.Zero;
        foreach (var item in items)
            largest = Vector2.Max(largest, item.Size);
        return new(cell.X > 0 ? cell.X : largest.X, cell.Y > 0 ? cell.Y : largest.Y);
    }

    Vector2 TotalSize(Vector2 size, int count)
    {
        if (count == 0)
            return Vector2.Zero;
        int across = ColumnsFor(size, count);
        return new Vector2(Math.Min(across, count), (count + across - 1) / across) * (size + gaps) - gaps;
    }

    int ColumnsFor(Vector2 size, int count)
    {
        if (columns > 0)
            return columns;
        if (HasAutoWidth)
            return Math.Max(1, count);
        return Math.Max(1, (int)((Size.X - Padding.Left - Padding.Right + gaps.X) / (size.X + gaps.X)));
    }
}
