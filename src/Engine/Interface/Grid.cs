using System.Numerics;

namespace Hopreel.Engine.Interface;

/// <summary>Children in cells of one size, row by row.</summary>
public class Grid(int columns, Vector2 cell) : Layout
{
    protected override Vector2 Measure(List<SceneObject> children)
    {
        int across = Math.Min(columns, children.Count), down = (children.Count + columns - 1) / columns;
        return cell * new Vector2(across, down) + new Vector2(Gap * Math.Max(0, across - 1), Gap * Math.Max(0, down - 1));
    }

    protected override void Place(List<SceneObject> children, Vector2 corner, Vector2 room)
    {
        for (int i = 0; i < children.Count; i++)
        {
            var size = SizeOf(children[i]);
            var at = corner + new Vector2(i % columns * (cell.X + Gap), -(i / columns) * (cell.Y + Gap));
            PlaceAt(children[i], at.X + (cell.X - size.X) / 2, at.Y - (cell.Y - size.Y) / 2);
        }
    }
}
