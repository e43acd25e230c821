using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>What the HUD's buttons open.</summary>
public sealed partial class UIGameWindow
{
    const string Machine = "SlotMachinePopup";

    /// <summary>
    /// For the map's own tab: how many presents are behind it, and what another tap on it opens. The feature Fairs provides both. Without that
    /// feature, the tab only leads to the map.
    /// </summary>
    public static readonly Brought<(Func<int> Waits, Action? Again)> BehindMap = new(without: (static () => 0, null));

    /// <summary>The window of the selected tab. Null for the map's tab, whose window is the HUD itself and never closes.</summary>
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

    /// <summary>Does the same as a tap on the tab.</summary>
    public void OpenTab(BottomMenu tab) => bottomMenu[tab].Door.Enter();

    /// <summary>Whether the feature behind a tab is open to the player.</summary>
    public bool IsOpen(BottomMenu tab) => bottomMenu[tab].Door.IsOpen;

    /// <summary>Selects a tab and opens its window in place of the previous one.</summary>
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

    // Remembers for MayTell whether the player has seen a window since they last played. If the selected tab's window closes, selects the map again.
    void OnWindowClosing(UIBaseWindow window, float seconds)
    {
        if (!window.IsCover) hasSeenWindow = window.Name != Machine;
        if (window == behindTab) OpenTab(BottomMenu.Map);
    }
}
