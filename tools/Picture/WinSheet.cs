/*
 * Sets up a fixed slot scene entirely in the constructor, with no spin. Reels built from one
 * repeated strip are moved to set stops, and a WinController searches the same stops for wins. Its
 * lines then drive the drawing in the cabinet, while the symbol animations play in a separate row.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Picture;

/// <summary>
/// A slot machine of five reels with all the ways to show a win: the three looks of lines, the five animations of symbols, and a wild that covers
/// a reel.
/// </summary>
sealed class WinSheet : SceneObject
{
    const int Reels = 5,
        WildReel = 3;
    const float AnimationY = -720,
        AnimationGap = 200,
        TopY = 100;

    static readonly (int[] Rows, LineLook Look)[] lines =
    [
        ([2, 2, 2, 2, 2], LineLooks.Dotted),
        ([1, 0, 1, 2, 1], LineLooks.Solid),
        ([0, 1, 0, 1, 0], LineLooks.Glowing),
    ];

    /// <summary>
    /// Each action runs once its symbol has been placed, so Jump can read the final position from
    /// the symbol itself.
    /// </summary>
    static readonly (Symbols Symbol, Action<WinSymbolBehavior> Show)[] animations =
    [
        (Symbols.Gold, symbol => symbol.Pulse()),
        (Symbols.Energy, symbol => symbol.Blink()),
        (Symbols.Raid, symbol => symbol.Cheer()),
        (Symbols.Star, symbol => symbol.CheerWithStars()),
        (Symbols.Bag, symbol => symbol.Jump(symbol.Position with { Y = TopY }, symbol.Position)),
    ];

    public WinSheet()
    {
        Anchor = Anchor.Fill;
        var grid = new ReelGrid(Reels, SlotMachineSettings.VisibleRows);
        var settings = new SlotMachineSettings
        {
            strips = [.. Enumerable.Repeat(new SlotMachineSettings().strips[0], Reels)],
            paylines = [.. lines.Select(line => line.Rows)],
        };
        Add(new ScreenOverlay { Colour = Styles.Night });
        var cabinet = Add(new SlotCabinet(grid));
        var strips = settings.CreateReels();
        for (int i = 0; i < Reels; i++)
        {
            var reel = new SlotGroupBehavior(settings, strips[i], this);
            reel.JumpTo(2 * i);
            cabinet.Reels.Add(new ReelView(reel, grid) { Position = grid[i] });
        }
        var machine = new WinController(settings, strips);
        // These stops, 0, 2, 4, 6 and 8, must match the JumpTo calls above, or the lines would not
        // fit the symbols on display.
        machine.SearchWinSymbols([.. Enumerable.Range(0, Reels).Select(i => 2 * i)]);
        foreach (var line in machine.linesController.Lines)
        {
            cabinet.Lines.Add(new SlotLineRenderer(line, grid) { WinLook = lines[line.Number - 1].Look });
            line.LineFlashing(true);
        }
        cabinet.ReelsDimmed = true;
        cabinet.WinShow.ExpandWild(WildReel);
        cabinet.WinShow.ShowCells(machine.linesController.Lines[1].rayCasters, WinStyle.Special);
        // Subtracting half the last index centres the row: five symbols get X from -400 to 400 in
        // steps of 200.
        for (int i = 0; i < animations.Length; i++)
            animations[i].Show(Add(new WinSymbolBehavior(animations[i].Symbol) { X = (i - (animations.Length - 1) / 2f) * AnimationGap, Y = AnimationY }));
    }
}
