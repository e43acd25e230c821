using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>What the HUD's buttons open.</summary>
public sealed partial class UIGameWindow
{
    const string Machine = "SlotMachinePopup";

    /// <summary>How many presents wait behind the map's own tab, and what another tap on it opens. The fairs bring theirs; without them, it only leads to the map.</summary>
    public static readonly Brought<(Func<int> Waits, Action? Again)> BehindMap = new(without: (static () => 0, null));

    /// <summary>The window of the tab in front; null on the map, which never closes.</summary>
    UIBaseWindow? behindTab;

    public void OnSlotMachineButtonClick()
    {
        if (UIMainController.Instance.LoadWindow(Machine) is UIPopupWindow machine) machine.OpenPopup(_ => ShowHUD());
    }

    public void OnCurrencyButtonClick(SoftCurrencyType type)
    {
        TooltipsController.LeaveOut(type.ToString());
        if (UIReceiveCurrencyPopup.Places[Goods.Of(type)] is { } open) open();
        else UIReceiveCurrencyPopup.Tell(type);
    }

    /// <summary>Does what a tap on a tab does.</summary>
    public void OpenTab(BottomMenu tab) => bottomMenu[tab].Door.Enter();

    /// <summary>Whether a tap on a tab leads somewhere by now.</summary>
    public bool IsOpen(BottomMenu tab) => bottomMenu[tab].Door.IsOpen;

    /// <summary>Brings a tab and its window to the front, in place of the one before.</summary>
    internal void Show(MapTab tab)
    {
        bottomMenu.OnFocus(tab.Tab);
        var (last, next) = (behindTab.OrNull(), tab.Window!());
        behindTab = next == this ? null : next;
        if (last != next && last?.IsWindowVisible() == true) last.CloseWindow();
        if (next == this) ShowHUD();
        else if (!next.IsWindowVisible()) next.OpenWindow();
    }

    MapTab OwnTab() => new(BottomMenu.Map, "icons/map") { Window = () => this, Waits = BehindMap.Value.Waits, Again = BehindMap.Value.Again };

    // Closed by its own button, it leaves the map in front again.
    void OnWindowClosing(UIBaseWindow window, float seconds)
    {
        if (!window.IsCover) hasSeenWindow = window.Name != Machine;
        if (window == behindTab) OpenTab(BottomMenu.Map);
    }
}
