namespace Hopreel.Game.Slot.View;

/// <summary>Where the cells stand in the cabinet's window, which any number of reels and rows share.</summary>
public sealed record ReelGrid(int Reels, int Rows)
{
    /// <summary>The window, from the cabinet's middle.</summary>
    public const float Width = 816, Height = 660, MiddleY = 50;

    /// <summary>What stands between two reels.</summary>
    const float Gap = 16;

    /// <summary>A symbol's own width, with some air.</summary>
    const float SymbolRoom = 206;

    /// <summary>From the middle of a reel to that of the next.</summary>
    public float Pitch => Width / Reels;

    public Vector2 Cell => new(Pitch - Gap, Height / Rows);

    public float SymbolScale => Math.Min(1, Math.Min(Cell.X, Cell.Y) / SymbolRoom);

    /// <summary>The middle of a cell: reel 0 is on the left, row 0 the lowest.</summary>
    public Vector2 this[int reel, int row] => new((reel - (Reels - 1) / 2f) * Pitch, MiddleY + (row - (Rows - 1) / 2f) * Cell.Y);

    /// <summary>The middle of a reel.</summary>
    public Vector2 this[int reel] => this[reel, 0] with { Y = MiddleY };
}
