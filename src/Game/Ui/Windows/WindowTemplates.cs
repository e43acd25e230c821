/*
 * Ties names to factories in App.Templates, so that a window can be made from its name alone.
 * Register must run before a name is asked for; the generic Add supplies the factory for a window
 * type.
 */
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Startup;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Ui.Windows;

/// <summary>Every window by the name it is asked for. A new window is a new row here.</summary>
public static class WindowTemplates
{
    public static void Register()
    {
        Add<UISceneLoadingScreen>("SceneLoadingScreen");
        Add<UIAcceptTermsPopup>("AcceptTermsPopup");
        Add<UIGameWindow>("GameUI");
        Add<UIInformationWindowPopup>("InformationTextPopup");
        Add<UIReceiveCurrencyPopup>("ReceiveCurrencyPopup");
        Add<UISlotMachinePopup>("SlotMachinePopup");
        Add<SLRaidPopup>("SLRaidPopup");
        Add<SLAttackPopup>("SLAttackPopup");
        Add<UIQuitGamePopup>("QuitGamePopup");
        Add<UIAlertWindowPopup>("AlertWindowPopup");
        Add<UILostConnectionPopup>("LostConnection");
        Add<UIWaitBackground>("WaitBackground");
        Add<UIBlackScreen>("BlackScreen");
        Add<UIServicePopup>("ServicePopup");
        Add<UISettingsWindow>("Settings");
        Add<UIAboutPopup>("AboutPopup");
        Add<UIDataRemovePopup>("DataRemovePopup");
        // Registered directly, as Add would demand a UIBaseWindow and call its Layout.
        App.Templates.Register("Kit", () => new KitSheet());
    }

    /// <summary>
    /// Layout runs straight after the constructor, so fields that it fills, such as the buttons of
    /// UIServicePopup, are set before the window is handed out.
    /// </summary>
    static void Add<T>(string name) where T : UIBaseWindow, new() => App.Templates.Register(name, () =>
    {
        var window = new T();
        window.Layout();
        return window;
    });
}
