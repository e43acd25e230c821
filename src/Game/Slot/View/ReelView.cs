using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>Draws a reel: the tiles on the front of its drum, blurred while they move fast.</summary>
public sealed class ReelView : SceneObject
{
    /// <summary>Tiles that move faster than this are blurred. In tiles per second.</summary>
    const float BlurSpeed = 9;

    readonly SlotGroupBehavior reel;
    readonly ReelGrid grid;

    /// <summary>One tile for each visible row, and two more that are just moving into and out of the window.</summary>
    readonly SlotSymbol[] tiles;

    float shownPosition = float.NaN;
    bool isBlurred;

    public ReelView(SlotGroupBehavior reel, ReelGrid grid)
    {
        (this.reel, this.grid) = (reel, grid);
        (Width, Height, ClipRadius) = (grid.CellSize.X, ReelGrid.Height, 0);
        tiles = [.. Enumerable.Range(0, grid.Rows + 2).Select(_ => Add(new SlotSymbol(grid.SymbolScale)))];
        PlaceTiles();
    }

    /// <summary>Returns the tile in a row; 0 is the lowest. Only valid while the reel stands still.</summary>
    public SlotSymbol SymbolAt(int row) => tiles[(int)MathF.Round(reel.Position + row) % tiles.Length];

    /// <summary>Flattens the tiles for a moment. Called when the reel has stopped.</summary>
    public void SquashTiles()
    {
        foreach (var tile in tiles)
            tile.Squash();
    }

    // Places the tiles in the late update, because the reel moves in the normal update.
    protected override void OnLateUpdate()
    {
        if (reel.Position != shownPosition || isBlurred)
            PlaceTiles();
    }

    void PlaceTiles()
    {
        // When the reel stops, its position jumps back by whole turns of the strip. IEEERemainder removes these, so the jump does not count as motion.
        float moved = MathF.IEEERemainder(reel.Position - shownPosition, reel.Strip.Length);
        isBlurred = MathF.Abs(moved) > BlurSpeed * App.Clock.Delta;
        shownPosition = reel.Position;
        float step = SlotGroupBehavior.anglePerTileDeg * MathF.PI / 180;
        float radius = grid.CellSize.Y / 2 / MathF.Tan(step / 2);
        int lowest = (int)MathF.Floor(reel.Position) - 1;
        for (int sector = lowest; sector < lowest + tiles.Length; sector++)
        {
            float angle = (sector - reel.Position - (grid.Rows - 1) / 2f) * step;
            var tile = tiles[(sector % tiles.Length + tiles.Length) % tiles.Length];
            tile.SetIcon(reel.Strip.SymbolAt(sector), isBlurred);
            tile.PlaceAt(radius * MathF.Sin(angle));
        }
    }
}
