using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>Behind the information button of the machine: what its symbols pay and open.</summary>
public sealed class UIPayTablePopup : UIBaseWindow
{
    protected internal override void Layout() => Show(new PopupPanel("PayTablePopup.Title")
    {
        Children = [new PayTable(SlotMachines.PlayedSettings, PopupPanel.ContentWidth)],
    });
}
