namespace Hopreel.Game.Slot.View;

/// <summary>The places of the cells in the cabinet's window, for any number of reels and rows.</summary>
public sealed record ReelGrid(int Reels, int Rows)
{
    /// <summary>Width of the cabinet's window, which shows all reels.</summary>
    public const float Width = 816;

    /// <summary>Height of the cabinet's window, which shows all reels.</summary>
    public const float Height = 660;

    /// <summary>How far the middle of the cabinet's window is above the middle of the cabinet.</summary>
    public const float MiddleY = 50;

    /// <summary>Width of the bar between two reels.</summary>
    const float Gap = 16;

    /// <summary>Width of a symbol in full size, with a small margin.</summary>
    const float FullSymbolWidth = 206;

    /// <summary>Distance from the middle of a reel to the middle of the next one.</summary>
    public float Pitch => Width / Reels;

    public Vector2 CellSize => new(Pitch - Gap, Height / Rows);

    public float SymbolScale => Math.Min(1, Math.Min(CellSize.X, CellSize.Y) / FullSymbolWidth);

    /// <summary>The middle of a cell: reel 0 is on the left, row 0 the lowest.</summary>
    public Vector2 this[int reel, int row] => new((reel - (Reels - 1) / 2f) * Pitch, MiddleY + (row - (Rows - 1) / 2f) * CellSize.Y);

    /// <summary>The middle of a reel.</summary>
    public Vector2 this[int reel] => this[reel, 0] with { Y = MiddleY };
}
