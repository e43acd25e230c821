namespace Hopreel.Game.Ui.Hud;

/// <summary>What the HUD's buttons open.</summary>
public sealed partial class UIGameWindow
{
    /// <summary>The windows behind the tabs. One that is open closes when another tab is chosen.</summary>
    static readonly Dictionary<BottomMenu, string> tabWindows = new()
    {
        [BottomMenu.Clan] = "MyClanPopup",
        [BottomMenu.Leaderboard] = "LeaderboardPopup",
        [BottomMenu.Settings] = "Settings",
    };

    public void OnSlotMachineButtonClick()
    {
        if (UIMainController.Instance.LoadWindow("SlotMachinePopup") is UIPopupWindow machine) machine.OpenPopup(_ => ShowHUD());
    }

    public void OnCurrencyButtonClick(SoftCurrencyType type)
    {
        if (UIReceiveCurrencyPopup.Places.TryGetValue(Goods.Of(type), out var open)) open();
        else UIReceiveCurrencyPopup.Tell(type);
    }

    public void OnClickMapButton()
    {
        bottomMenu.OnFocus(BottomMenu.Map);
        CloseAllBottomOpenedWindows(BottomMenu.Map);
        ShowDefaultPanel();
    }

    /// <summary>A tab's window was closed by its own button: the map is in front again.</summary>
    public void OnTabWindowClosed(BottomMenu tab)
    {
        if (bottomMenu.ActiveTab == tab) OnClickMapButton();
    }

    public void OnResetBottomMenuAndCloseAllTabs() => OnClickMapButton();

    /// <summary>Does what a tap on a tab does.</summary>
    public void OpenTab(BottomMenu tab)
    {
        if (tab == BottomMenu.Map)
        {
            OnClickMapButton();
            return;
        }
        if (!tabWindows.TryGetValue(tab, out var name) || !App.Templates.Has(name))
        {
            UIInformationWindowPopup.TellComingSoon();
            return;
        }
        bottomMenu.OnFocus(tab);
        CloseAllBottomOpenedWindows(tab);
        var window = UIMainController.Instance.LoadWindow(name);
        if (window?.IsWindowVisible() == false) window.OpenWindow();
    }

    // Asks only for windows that were made: making one just to close it would cost a frame.
    static void CloseAllBottomOpenedWindows(BottomMenu except)
    {
        foreach (var (tab, name) in tabWindows)
            if (tab != except && UIMainController.Instance.GetWindow(name) is { } window && window.IsWindowVisible()) window.CloseWindow();
    }
}
