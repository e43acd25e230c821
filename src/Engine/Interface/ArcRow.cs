namespace Hopreel.Engine.Interface;

/// <summary>A row whose children are placed on an arc, like a hand of cards, and may be divided into groups.</summary>
public sealed class ArcRow(float gap = 0) : Row(gap)
{
    float radius,
        groupGap;
    int groupSize = int.MaxValue;

    /// <summary>Radius of the circle on whose top the children are placed; 0 for a straight row.</summary>
    public float Radius
    {
        get => radius;
        set => Change(ref radius, value);
    }

    /// <summary>Number of children in each group.</summary>
    public int GroupSize
    {
        get => groupSize;
        set => Change(ref groupSize, Math.Max(1, value));
    }

    /// <summary>Distance between two groups, in addition to the row's gap.</summary>
    public float GroupGap
    {
        get => groupGap;
        set => Change(ref groupGap, value);
    }

    protected override Vector2 Measure(List<SceneObject> items)
    {
        var size = base.Measure(items);
        size.X += (items.Count - 1) / groupSize * groupGap;
        return size with { Y = size.Y + DistanceBelowTop(size.X / 2) };
    }

    protected override void Place(List<SceneObject> items, Vector2 room)
    {
        base.Place(items, room);
        for (int i = 0; i < items.Count; i++)
            items[i].X += i / groupSize * groupGap;
        if (radius <= 0 || items.Count == 0)
            return;
        float middle = (items[0].X + items[^1].X) / 2,
            rise = DistanceBelowTop(Measure(items).X / 2) / 2;
        foreach (var item in items)
        {
            float aside = item.X - middle;
            item.Y += rise - DistanceBelowTop(aside);
            item.Rotation = -MathF.Asin(Math.Clamp(aside / radius, -1, 1)) * 180 / MathF.PI;
        }
    }

    // How far the circle is below its top at a horizontal distance from the middle.
    float DistanceBelowTop(float aside) => radius <= 0 ? 0 : radius - MathF.Sqrt(Math.Max(0, radius * radius - aside * aside));
}
