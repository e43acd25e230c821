using System.Numerics;

namespace Hopreel.Engine.Interface;

/// <summary>Children side by side, from left to right.</summary>
public class Row : Layout
{
    public Row() { }

    public Row(float gap) => Gap = gap;

    protected override Vector2 Measure(List<SceneObject> children)
    {
        float width = Gap * Math.Max(0, children.Count - 1), height = 0;
        foreach (var child in children)
        {
            var size = SizeOf(child);
            width += size.X;
            height = Math.Max(height, size.Y);
        }
        return new(width, height);
    }

    protected override void Place(List<SceneObject> children, Vector2 corner, Vector2 room)
    {
        float x = corner.X;
        foreach (var child in children)
        {
            var size = SizeOf(child);
            PlaceAt(child, x, corner.Y - (room.Y - size.Y) * (1 - Align.Min.Y));
            x += size.X + Gap;
        }
    }
}
