using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The controls beside the spin button, for machines where the player can choose the
/// bet: number of lines, carrots on each line, total bet and number of automatic spins.
/// </summary>
sealed class BetPanel : SceneObject
{
    const float Side = 400,
        TopY = -590,
        RowHeight = 140,
        BubbleWidth = 460,
        DisabledOpacity = .5f;

    readonly SlotController slot;

    /// <summary>Faint during automatic and free spins, because the buttons do nothing then. The numbers between them stay readable.</summary>
    readonly List<Button> buttons;
    readonly KitPill total = new("icons/carrot")
    {
        Name = "Total",
        X = Side,
        Y = TopY,
    };
    readonly Caption totalCaption = new("Slot.Total", Styles.Tag) { Y = KitStepper.CaptionRise };
    (int, bool) shown;

    public BetPanel(SlotController slot)
    {
        this.slot = slot;
        var controls = slot.controls;
        Add(
            new KitStepper("Slot.Lines", () => controls.SelectedLinesCount, step => ChangeBet(slot, controls.SelectedLinesCount + step, controls.LineBet))
            {
                Name = "Lines",
                X = -Side,
                Y = TopY,
            }
        );
        Add(
            new KitStepper("Slot.Bet", () => controls.LineBet, step => ChangeBet(slot, controls.SelectedLinesCount, controls.LineBet + step))
            {
                Name = "Bet",
                X = -Side,
                Y = TopY - RowHeight,
            }
        );
        Add(total);
        total.Add(totalCaption);
        Add(
            new KitStepper("Slot.AutoSpins", () => controls.AutoSpinsLeft, controls.ChangeAutoSpinCount)
            {
                Name = "Auto",
                X = Side,
                Y = TopY - RowHeight,
                Active = slot.settings.autoSpinCounts.Length > 0,
            }
        );
        Add(
            new KitSmallButton(ButtonColour.Blue, "Slot.MaxBet", 220)
            {
                X = Side,
                Y = TopY - 2 * RowHeight,
                WhenClicked = () => ChangeBet(slot, controls.MaxBet.Lines, controls.MaxBet.LineBet),
            }
        );
        buttons = GetAllInChildren<Button>(includeInactive: true);
        controls.BetLoweredEvent += () =>
            UIGameWindow.Instance!.ShowBubble(
                total,
                new Caption(() => Language.Get("Slot.BetLowered", Language.FormatNumber(controls.TotalBet))) { MaxWidth = BubbleWidth }
            );
    }

    /// <summary>Changes the bet. Asks the player first if this raises the price of a spin from at most half of their carrots to more than half.</summary>
    public static void ChangeBet(SlotController slot, int lines, int lineBet)
    {
        var controls = slot.controls;
        int carrots = slot.MPlayer.Carrots,
            total = controls.GetTotalBet(lines, lineBet);
        if (total * 2 <= carrots || controls.TotalBet * 2 > carrots)
        {
            Change();
            return;
        }
        UIAlertWindowPopup.Ask(
            new()
            {
                TitleText = Language.Get("Slot.HighBet.Title"),
                DescriptionText = Language.Get("Slot.HighBet", Language.FormatNumber(total), Language.FormatNumber(carrots)),
            },
            answer =>
            {
                if (answer.CallbackType == PopupCallbackType.Accepted)
                    Change();
            }
        );

        void Change() => (controls.SelectedLinesCount, controls.LineBet) = (lines, lineBet);
    }

    protected override void OnUpdate()
    {
        Interactable = slot.CanChangeBet;
        // If the player has free spins, shows their number in place of the price.
        bool isFree = slot.VisibleFreeSpins != null;
        foreach (var button in buttons)
            button.Opacity = isFree || slot.controls.Auto ? DisabledOpacity : 1;
        int number = slot.VisibleFreeSpins ?? slot.controls.TotalBet;
        if (shown == (number, isFree))
            return;
        shown = (number, isFree);
        total.Number.Text = Language.FormatNumber(number);
        total.Icon.Picture = App.Art.Get(isFree ? "icons/refresh" : "icons/carrot");
        totalCaption.Key = isFree ? "Slot.FreeSpins" : "Slot.Total";
    }
}
