using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>A reel as the player sees it: the tiles on the front of its drum, blurred while they run fast.</summary>
public sealed class ReelView : SceneObject
{
    /// <summary>Tiles a second.</summary>
    const float BlurSpeed = 9;

    readonly SlotGroupBehavior reel;
    readonly ReelGrid grid;

    /// <summary>Those in sight, and two that come and go.</summary>
    readonly SlotSymbol[] tiles;

    float shownPosition = float.NaN;
    bool fast;

    public ReelView(SlotGroupBehavior reel, ReelGrid grid)
    {
        (this.reel, this.grid) = (reel, grid);
        (Width, Height, ClipRadius) = (grid.Cell.X, ReelGrid.Height, 0);
        tiles = [.. Enumerable.Range(0, grid.Rows + 2).Select(_ => Add(new SlotSymbol(grid.SymbolScale)))];
        Place();
    }

    /// <summary>The tile in a row; 0 is the lowest. Ask only while the reel rests.</summary>
    public SlotSymbol SymbolAt(int row) => tiles[(int)MathF.Round(reel.Position + row) % tiles.Length];

    /// <summary>The reel has come to rest with a knock.</summary>
    public void Knock()
    {
        foreach (var tile in tiles) tile.Squash();
    }

    // After the reel has moved in this frame.
    protected override void OnLateUpdate()
    {
        if (reel.Position != shownPosition || fast) Place();
    }

    void Place()
    {
        // At rest the reel counts from the strip's beginning again, which is no motion.
        float moved = MathF.IEEERemainder(reel.Position - shownPosition, reel.Strip.Length);
        fast = MathF.Abs(moved) > BlurSpeed * App.Clock.Delta;
        shownPosition = reel.Position;
        float step = SlotGroupBehavior.anglePerTileDeg * MathF.PI / 180;
        float radius = grid.Cell.Y / 2 / MathF.Tan(step / 2);
        int lowest = (int)MathF.Floor(reel.Position) - 1;
        for (int sector = lowest; sector < lowest + tiles.Length; sector++)
        {
            float angle = (sector - reel.Position - (grid.Rows - 1) / 2f) * step;
            var tile = tiles[(sector % tiles.Length + tiles.Length) % tiles.Length];
            tile.SetIcon(reel.Strip.At(sector), fast);
            tile.PlaceAt(radius * MathF.Sin(angle));
        }
    }
}
