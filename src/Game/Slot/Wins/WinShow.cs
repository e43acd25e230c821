using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Slot.Wins;

/// <summary>
/// Shows in front of the machine what a spin has won: its cells light up and their symbols are glad, each win in its own
/// style. All of it lies below this object and below the lights, so it ends by clearing them.
/// </summary>
/// <param name="curtains">Between the reels and the machine's front, for wilds.</param>
/// <param name="lights">In front of those.</param>
public sealed class WinShow(ReelGrid grid, SceneObject curtains, SceneObject lights) : SceneObject
{
    /// <summary>How much larger a frame is than what it frames.</summary>
    public const float FrameMargin = 60;

    /// <summary>Seconds from one symbol's leap to the next one's.</summary>
    const float Wave = .07f;

    readonly Dictionary<int, ExpandingWildSymbol> wilds = [];

    public void ShowCells(IEnumerable<RayCaster> cells, WinStyle style)
    {
        Clear();
        var won = cells.ToLookup(cell => wilds.ContainsKey(cell.Reel));
        foreach (int reel in won[true].Select(cell => cell.Reel).Distinct())
        {
            wilds[reel].ShowWin();
            Frame(grid[reel], grid.Cell with { Y = ReelGrid.Height });
        }
        foreach (var cell in won[false])
        {
            var place = grid[cell.Reel, cell.Row];
            if (style.Dims) lights.Add(new WinLight { Position = place, Size = grid.Cell });
            Frame(place, grid.Cell);
        }
        // In front of all frames, so that each can leap over its neighbour's.
        Show(won[false], style.Joy);
    }

    /// <summary>Covers a reel with a wild, until it is taken away.</summary>
    public void ExpandWild(int reel) => wilds[reel] = curtains.Add(new ExpandingWildSymbol(grid, reel));

    public void CloseWilds()
    {
        foreach (var wild in wilds.Values) wild.CloseAndDestroy();
        wilds.Clear();
    }

    /// <summary>These may win yet.</summary>
    public void Tempt(IEnumerable<RayCaster> cells) => Show(cells, symbol => symbol.Blink());

    /// <summary>Copies of the symbols leap over the machine, side by side, and drop into it.</summary>
    public void Jump(IEnumerable<RayCaster> cells, Vector2 top, Vector2 bottom) => Show(cells, symbol =>
        symbol.Jump(top + new Vector2(symbol.X / 2, 0), bottom).OnComplete(() =>
        {
            Add(Sparkle.Appear()).Position = bottom;
            AudioManager.PlayUISound("taskhit");
        }));

    /// <summary>What it has paid rises from a win.</summary>
    public void ShowPay(WinData win)
    {
        var cell = win.Cells[win.Cells.Count / 2];
        var top = grid[cell.Reel, cell.Row] + new Vector2(0, grid.Cell.Y * .3f);
        Add(Sparkle.Rising(new Label($"+{Language.Number(win.Pay)}", Styles.Title) { Position = top }));
    }

    public void Clear()
    {
        lights.DestroyChildren();
        DestroyChildren();
        foreach (var wild in wilds.Values) wild.EndWin();
    }

    void Frame(Vector2 place, Vector2 size) =>
        Add(new Image("machine/win-cell") { Position = place, Size = size + new Vector2(FrameMargin) }).ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);

    void Show(IEnumerable<RayCaster> cells, Action<WinSymbolBehavior> joy)
    {
        int shown = 0;
        foreach (var cell in cells)
        {
            var symbol = Add(new WinSymbolBehavior(cell.ID) { Position = grid[cell.Reel, cell.Row], Scale = grid.SymbolScale });
            new Sequence(symbol).Wait(Wave * shown++).Call(() => joy(symbol));
        }
    }
}
