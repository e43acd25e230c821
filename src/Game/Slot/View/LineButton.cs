using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Wins;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>A line's number at the side of the reels. A tap stakes on the lines up to it; on one of those, up to the one before it.</summary>
sealed class LineButton : Button
{
    const float Side = 70;

    static readonly SKColor unlit = new(0x8a, 0x7a, 0x92);

    readonly SlotControls controls;
    readonly int line;
    readonly SKColor colour;

    public LineButton(SlotControls controls, int line) : base("grand/line-button")
    {
        (this.controls, this.line, colour) = (controls, line, SlotLineRenderer.ColourOf(line));
        (Name, Width, Height) = ($"Line {line}", Side, Side);
        Add(new Label($"{line}", Styles.Number) { Y = 2 });
        Clicked += () => controls.SelectedLinesCount = IsSelected ? line - 1 : line;
    }

    bool IsSelected => line <= controls.SelectedLinesCount;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Tint = IsSelected ? colour : unlit;
    }
}
