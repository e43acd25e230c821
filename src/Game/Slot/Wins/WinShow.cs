using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;

namespace Hopreel.Game.Slot.Wins;

/// <summary>
/// Shows in front of the machine what a spin has won: frames and lights up the winning cells, and animates their symbols in the style
/// of the win. Everything except the wilds is a child of this object or of the lights, so removing their children ends the display.
/// </summary>
/// <param name="curtains">Layer between the reels and the machine's front. Holds the wilds that cover a reel.</param>
/// <param name="lights">Layer in front of the curtains. Holds the lights behind winning symbols.</param>
public sealed class WinShow(ReelGrid grid, SceneObject curtains, SceneObject lights) : SceneObject
{
    /// <summary>How much larger a frame is than the cells in it.</summary>
    public const float FrameMargin = 60;

    /// <summary>Seconds between the animation of one symbol and the next.</summary>
    const float SymbolDelay = .07f;

    /// <summary>Space that the coins of a win need, so that they do not cover those of another win.</summary>
    static readonly Vector2 payRoom = new(280, 100);

    readonly Dictionary<int, ExpandingWildSymbol> wilds = [];

    public void ShowCells(IEnumerable<RayCaster> cells, WinStyle style)
    {
        Clear();
        var won = cells.ToLookup(cell => wilds.ContainsKey(cell.Reel));
        foreach (int reel in won[true].Select(cell => cell.Reel).Distinct())
        {
            wilds[reel].ShowWin();
            AddFrame(grid[reel], grid.CellSize with { Y = ReelGrid.Height });
        }
        foreach (var cell in won[false])
        {
            var place = grid[cell.Reel, cell.Row];
            if (style.DimsReels)
                lights.Add(new WinLight { Position = place, Size = grid.CellSize });
            AddFrame(place, grid.CellSize);
        }
        // Adds the symbols after all frames, so that a jumping symbol is in front of the frames of other cells.
        AnimateSymbols(cells, style.SymbolAnimation);
    }

    /// <summary>Covers a reel with a wild until <see cref="CloseWilds"/> is called.</summary>
    public void ExpandWild(int reel) => wilds[reel] = curtains.Add(new ExpandingWildSymbol(grid, reel));

    public void CloseWilds()
    {
        foreach (var wild in wilds.Values)
            wild.CloseAndDestroy();
        wilds.Clear();
    }

    /// <summary>Lets symbols blink because they may still become part of a win.</summary>
    public void BlinkSymbols(IEnumerable<RayCaster> cells) => AnimateSymbols(cells, symbol => symbol.Blink());

    /// <summary>Lets copies of the symbols jump side by side to a point above the machine, and drop into it.</summary>
    public void Jump(IEnumerable<RayCaster> cells, Vector2 top, Vector2 bottom)
    {
        AnimateSymbols(cells, symbol => symbol.Jump(top + new Vector2(symbol.X / 2, 0), bottom).OnComplete(ShowLanding));

        void ShowLanding()
        {
            Add(Sparkle.Appear()).Position = bottom;
            AudioManager.PlayUISound("taskhit");
        }
    }

    /// <summary>
    /// Shows the coins of a win, rising from its middle cell to the row above. Those of the highest row rise only to its lower edge, because they would be hard
    /// to read in front of the machine's golden name.
    /// </summary>
    public void ShowPay(WinData win)
    {
        var cell = win.Cells[win.Cells.Count / 2];
        var place = grid[cell.Reel, cell.Row] + new Vector2(0, grid.CellSize.Y * (cell.Row == grid.Rows - 1 ? -1.4f : .3f));
        while (Children.OfType<Label>().Any(other => MathF.Abs(other.X - place.X) < payRoom.X && MathF.Abs(other.Y - place.Y) < payRoom.Y))
            place.Y -= payRoom.Y;
        Add(Sparkle.RiseAndFade(new Label($"+{Language.FormatNumber(win.Pay)}", Styles.Title) { Position = place }));
    }

    public void Clear()
    {
        lights.DestroyChildren();
        DestroyChildren();
        foreach (var wild in wilds.Values)
            wild.EndWin();
    }

    void AddFrame(Vector2 place, Vector2 size) =>
        Add(new Image("machine/win-cell") { Position = place, Size = size + new Vector2(FrameMargin) }).ScaleFrom(1.25f, .3f).Ease(Ease.OutBack);

    void AnimateSymbols(IEnumerable<RayCaster> cells, Action<WinSymbolBehavior> animation)
    {
        int shown = 0;
        // Leaves out symbols that a wild covers.
        foreach (var cell in cells.Where(cell => !wilds.ContainsKey(cell.Reel)))
        {
            var symbol = Add(new WinSymbolBehavior(cell.ID) { Position = grid[cell.Reel, cell.Row], Scale = grid.SymbolScale });
            new Sequence(symbol).Wait(SymbolDelay * shown++).Call(() => animation(symbol));
        }
    }
}
