using Hopreel.Game.Slot.Rules;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>A small picture of the reels, in which the cells of one payline are coloured.</summary>
/// <param name="rows">For each reel, the row that the line crosses.</param>
sealed class LinePicture(int[] rows, SKColor colour) : SceneObject
{
    const float CellGap = 4,
        CornerRadius = 5;

    static readonly SKColor empty = new(0xe8, 0xcf, 0xae);

    protected override void Draw(Painter painter)
    {
        var bounds = Bounds;
        var cell = new Vector2(bounds.Width / rows.Length, bounds.Height / SlotMachineSettings.VisibleRows);
        for (int reel = 0; reel < rows.Length; reel++)
        for (int row = 0; row < SlotMachineSettings.VisibleRows; row++)
            painter.Canvas.DrawRoundRect(
                SKRect.Create(bounds.Left + reel * cell.X, bounds.Bottom - (row + 1) * cell.Y, cell.X - CellGap, cell.Y - CellGap),
                CornerRadius,
                CornerRadius,
                painter.Fill(rows[reel] == row ? colour : empty)
            );
    }
}
