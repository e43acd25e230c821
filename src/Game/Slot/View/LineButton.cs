using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Wins;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>A line's number at the side of the reels. A tap stakes on the lines up to it; on one of those, up to the one before it.</summary>
sealed class LineButton : Button
{
    const float Side = 70;

    static readonly SKColor unlit = new(0x8a, 0x7a, 0x92);

    readonly SlotController slot;
    readonly int line;
    readonly SKColor colour;

    public LineButton(SlotController slot, int line) : base("grand/line-button")
    {
        (this.slot, this.line, colour) = (slot, line, SlotLineRenderer.ColourOf(line));
        (Name, Width, Height) = ($"Line {line}", Side, Side);
        Add(new Label($"{line}", Styles.Number) { Y = 2 });
        Clicked += () => BetPanel.Stake(slot, IsSelected ? line - 1 : line, slot.controls.LineBet);
    }

    bool IsSelected => line <= slot.controls.SelectedLinesCount;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // It keeps its colour, which is that of the line that wins.
        Touchable = slot.CanChangeBet;
        Tint = IsSelected ? colour : unlit;
    }
}
