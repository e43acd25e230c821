using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Wins;
using SkiaSharp;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// A button beside the reels with the number of a payline. A tap bets on this line and all lines before it. If
/// the player already bets on this line, a tap leaves only the lines before it. The first line always stays.
/// </summary>
sealed class LineButton : Button
{
    public const float Side = 70;

    static readonly SKColor unlit = new(0x8a, 0x7a, 0x92);

    readonly SlotController slot;
    readonly int line;
    readonly SKColor colour;

    public LineButton(SlotController slot, int line)
        : base("grand/line-button")
    {
        (this.slot, this.line, colour) = (slot, line, SlotLineRenderer.ColourOf(line));
        (Name, Width, Height) = ($"Line {line}", Side, Side);
        Add(new Label($"{line}", Styles.Number) { Y = 2 });
        Clicked += () => BetPanel.ChangeBet(slot, IsSelected ? line - 1 : line, slot.controls.LineBet);
    }

    bool IsSelected => line <= slot.controls.SelectedLinesCount;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // A button that is not Interactable turns grey. This one must keep the colour of its payline, so only Touchable changes.
        Touchable = slot.CanChangeBet;
        Tint = IsSelected ? colour : unlit;
    }
}
