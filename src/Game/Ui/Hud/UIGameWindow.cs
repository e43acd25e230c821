using Hopreel.Game.Ui.Windows;
namespace Hopreel.Game.Ui.Hud;
public sealed class UIGameWindow : UIBaseWindow
{
    public UICurrencyController CurrencyController { get; } = new();
    public void HideHUD() {} public void ShowHUD() {} public void UpdateElements() {} public void EnableBottomSlideMenu(bool e) {}
    public void AddUIBaseWindowToDict(UIBaseWindow w) {}
}
public sealed class UICurrencyController { public UICurrencyItem GetCurrencyItem(Core.State.SoftCurrencyType t) => new(); }
public sealed class UICurrencyItem { public void SetText(string s) {} public int GetTextValue() => 0; }
public sealed class UINotification { public UINotificationNames NotificationName; public string SpecialID = ""; public void ShowCount(int v) {} }
