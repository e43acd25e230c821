using System.Numerics;

namespace Hopreel.Engine.Interface;

/// <summary>Children below each other, from the top down.</summary>
public class Column : Layout
{
    public Column() { }

    public Column(float gap) => Gap = gap;

    protected override Vector2 Measure(List<SceneObject> children)
    {
        float width = 0, height = Gap * Math.Max(0, children.Count - 1);
        foreach (var child in children)
        {
            var size = SizeOf(child);
            width = Math.Max(width, size.X);
            height += size.Y;
        }
        return new(width, height);
    }

    protected override void Place(List<SceneObject> children, Vector2 corner, Vector2 room)
    {
        float y = corner.Y;
        foreach (var child in children)
        {
            var size = SizeOf(child);
            PlaceAt(child, corner.X + (room.X - size.X) * Align.Min.X, y);
            y -= size.Y + Gap;
        }
    }
}
