using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>The part of the HUD that opens other windows, for example when the player taps a tab.</summary>
public sealed partial class UIGameWindow
{
    const string Machine = "SlotMachinePopup";

    /// <summary>
    /// The number of presents behind the map's own tab, and what a tap on this tab does if it is already selected. The feature Fairs provides both. Without
    /// that feature, the tab only leads to the map.
    /// </summary>
    public static readonly Supplied<(Func<int> PresentCount, Action? WhenTappedAgain)> MapTabContent = new(fallback: (static () => 0, null));

    /// <summary>The window of the selected tab. Null for the map's tab, whose window is the HUD itself and never closes.</summary>
    UIBaseWindow? selectedWindow;

    /// <summary>Whether the slot machine is open, also while another window is in front of it.</summary>
    public static bool IsMachineOpen => UIMainController.Instance.GetWindow(Machine)?.IsWindowVisible() == true;

    /// <summary>Opens the slot machine.</summary>
    public void OnSlotMachineButtonClick()
    {
        if (UIMainController.Instance.LoadWindow(Machine) is UIPopupWindow machine)
            machine.OpenPopup(_ => ShowHUD());
    }

    public void OnCurrencyButtonClick(SoftCurrencyType type)
    {
        TooltipsController.MarkAsKnown(type.ToString());
        if (UIReceiveCurrencyPopup.RefillWindows[Goods.Of(type)] is { } open)
            open();
        else
            UIReceiveCurrencyPopup.Tell(type);
    }

    /// <summary>Opens a tab's window. If the tab is still locked, tells the player why.</summary>
    public void OpenTab(BottomMenu tab) => bottomMenu[tab].Entrance.Enter();

    /// <summary>Whether the feature behind a tab is open to the player.</summary>
    public bool IsOpen(BottomMenu tab) => bottomMenu[tab].Entrance.IsOpen;

    /// <summary>Selects a tab and opens its window in place of the previous one.</summary>
    internal void SelectTab(MapTab tab)
    {
        bottomMenu.OnFocus(tab.Tab);
        var (last, next) = (selectedWindow.OrNull(), tab.Window!());
        selectedWindow = next == this ? null : next;
        if (last != next && last?.IsWindowVisible() == true)
            last.CloseWindow();
        if (next == this)
            ShowHUD();
        else if (!next.IsWindowVisible())
        {
            bool isInFrontOfMap = !ContainerForPopups!.Children.OfType<UIBaseWindow>().Any(window => window.IsWindowVisible());
            next.OpenWindow();
            // Puts the tabs directly in front of this window, not in front of another one that it may have opened itself. The window has just moved to the
            // front, so the tabs are behind it and take its place. Leaves them behind if another window is open, such as the slot machine, because they
            // would cover it when this window closes.
            if (isInFrontOfMap)
                bottomMenu.SiblingIndex = next.SiblingIndex;
        }
    }

    MapTab CreateMapTab() =>
        new(BottomMenu.Map, "icons/map")
        {
            Window = () => this,
            PresentCount = MapTabContent.Value.PresentCount,
            WhenTappedAgain = MapTabContent.Value.WhenTappedAgain,
        };

    // Records for MayInterrupt whether the player has seen a window since they last played. Selects the map's tab when the window of the selected tab closes.
    // Closes a bubble together with its window, because it would be left on the map for a moment.
    void OnWindowClosing(UIBaseWindow window, float seconds)
    {
        if (BubbleTarget?.GetInParents<UIBaseWindow>() == window)
            DisableAllBubbleTips();
        if (!window.IsCover)
            hasSeenWindow = window.Name != Machine;
        if (window == selectedWindow)
            OpenTab(BottomMenu.Map);
    }
}
