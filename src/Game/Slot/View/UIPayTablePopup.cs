using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>The window that the machine's information button opens. Shows what each symbol pays for the current bet.</summary>
public sealed class UIPayTablePopup : UIBaseWindow
{
    /// <summary>A longer pay table scrolls, so that the panel fits on the screen.</summary>
    const float MaxTableHeight = 1530;

    readonly SlotControls controls = new(SlotMachines.ChosenSettings, new());
    readonly KitList list = new(PopupPanel.ContentWidth, MaxTableHeight);

    public override void OpenWindow()
    {
        list.Rows.DestroyChildren();
        var table = list.Rows.Add(new PayTable(SlotMachines.ChosenSettings, controls, PopupPanel.ContentWidth));
        table.Arrange();
        list.Height = Math.Min(table.Height, MaxTableHeight);
        base.OpenWindow();
    }

    protected internal override void Layout() => Show(new PopupPanel("PayTablePopup.Title") { Children = [list] });
}
