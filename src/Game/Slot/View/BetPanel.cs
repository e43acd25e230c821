using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// On either side of the spin button of a machine with several lines: how many are played, the carrots on each and in all,
/// and for how long the machine spins by itself.
/// </summary>
sealed class BetPanel : SceneObject
{
    const float Side = 400, TopY = -590, RowHeight = 140;

    readonly SlotController slot;
    readonly KitPill total = new("icons/carrot") { Name = "Total", X = Side, Y = TopY };
    readonly Caption word = new("Slot.Total", Styles.Tag) { Y = KitStepper.CaptionRise };
    (int, bool) shown;

    public BetPanel(SlotController slot)
    {
        this.slot = slot;
        var controls = slot.controls;
        Add(new KitStepper("Slot.Lines", () => controls.SelectedLinesCount, step => controls.SelectedLinesCount += step) { Name = "Lines", X = -Side, Y = TopY });
        Add(new KitStepper("Slot.Bet", () => controls.LineBet, step => controls.LineBet += step) { Name = "Bet", X = -Side, Y = TopY - RowHeight });
        Add(total);
        total.Add(word);
        Add(new KitStepper("Slot.AutoSpins", () => controls.AutoSpinsLeft, controls.ChangeAutoSpinCount) { Name = "Auto", X = Side, Y = TopY - RowHeight });
        Add(new KitSmallButton(ButtonColour.Blue, "Slot.MaxBet", 220) { X = Side, Y = TopY - 2 * RowHeight, WhenClicked = controls.SetMaxBet });
    }

    protected override void OnUpdate()
    {
        Interactable = slot.CanChangeBet;
        // Free spins stand where their price would.
        bool isFree = slot.KnownFreeSpins > 0;
        int number = isFree ? slot.KnownFreeSpins : slot.controls.TotalBet;
        if (shown == (number, isFree)) return;
        shown = (number, isFree);
        total.Number.Text = Language.Number(number);
        total.Icon.Picture = App.Art.Get(isFree ? "icons/refresh" : "icons/carrot");
        word.Key = isFree ? "Slot.FreeSpins" : "Slot.Total";
    }
}
