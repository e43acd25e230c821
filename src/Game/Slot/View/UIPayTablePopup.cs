using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>The window that the machine's information button opens. Shows what each symbol pays for the current bet.</summary>
public sealed class UIPayTablePopup : UIBaseWindow
{
    readonly SlotControls controls = new(SlotMachines.ChosenSettings, new());
    readonly Column table = new();

    public override void OpenWindow()
    {
        table.DestroyChildren();
        table.Add(new PayTable(SlotMachines.ChosenSettings, controls, PopupPanel.ContentWidth));
        base.OpenWindow();
    }

    protected internal override void Layout() => Show(new PopupPanel("PayTablePopup.Title") { Children = [table] });
}
