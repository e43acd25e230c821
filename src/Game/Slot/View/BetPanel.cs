using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// On either side of the spin button of a machine with several lines: how many are played, the carrots on each and in all,
/// and for how long the machine spins by itself.
/// </summary>
sealed class BetPanel : SceneObject
{
    const float Side = 400, TopY = -590, RowHeight = 140, BubbleWidth = 460;

    readonly SlotController slot;
    readonly KitPill total = new("icons/carrot") { Name = "Total", X = Side, Y = TopY };
    readonly Caption word = new("Slot.Total", Styles.Tag) { Y = KitStepper.CaptionRise };
    (int, bool) shown;

    public BetPanel(SlotController slot)
    {
        this.slot = slot;
        var controls = slot.controls;
        Add(new KitStepper("Slot.Lines", () => controls.SelectedLinesCount, step => Stake(slot, controls.SelectedLinesCount + step, controls.LineBet)) { Name = "Lines", X = -Side, Y = TopY });
        Add(new KitStepper("Slot.Bet", () => controls.LineBet, step => Stake(slot, controls.SelectedLinesCount, controls.LineBet + step)) { Name = "Bet", X = -Side, Y = TopY - RowHeight });
        Add(total);
        total.Add(word);
        Add(new KitStepper("Slot.AutoSpins", () => controls.AutoSpinsLeft, controls.ChangeAutoSpinCount)
        {
            Name = "Auto", X = Side, Y = TopY - RowHeight, Active = slot.settings.autoSpinCounts.Length > 0,
        });
        Add(new KitSmallButton(ButtonColour.Blue, "Slot.MaxBet", 220) { X = Side, Y = TopY - 2 * RowHeight, WhenClicked = () => Stake(slot, controls.MaxBet.Lines, controls.MaxBet.LineBet) });
        controls.BetLoweredEvent += () =>
            UIGameWindow.Instance!.ShowBubble(total, new Caption(() => Language.Get("Slot.BetLowered", controls.TotalBet)) { MaxWidth = BubbleWidth });
    }

    /// <summary>Lets the player stake otherwise. As that begins to take more than half of his carrots with each spin, he is asked.</summary>
    public static void Stake(SlotController slot, int lines, int lineBet)
    {
        var controls = slot.controls;
        int carrots = slot.MPlayer.Carrots, total = controls.TotalOf(lines, lineBet);
        if (total * 2 <= carrots || controls.TotalBet * 2 > carrots)
        {
            Change();
            return;
        }
        // Nothing spins behind the question.
        controls.ResetAutoSpinsMode();
        UIAlertWindowPopup.Ask(
            new() { TitleText = Language.Get("Slot.HighBet.Title"), DescriptionText = Language.Get("Slot.HighBet", total, carrots) },
            answer => { if (answer.CallbackType == PopupCallbackType.Accepted) Change(); });

        void Change() => (controls.SelectedLinesCount, controls.LineBet) = (lines, lineBet);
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
