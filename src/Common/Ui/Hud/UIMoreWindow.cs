namespace Hopreel.Common.Ui.Hud;

/// <summary>Shows the icons for which there is no place on the map.</summary>
public sealed class UIMoreWindow : UIBaseWindow
{
    readonly PopupPanel panel = new("HUD.More.Title");

    protected internal override void Layout() => Show(panel);

    protected override void CreateWindow()
    {
        base.CreateWindow();
        panel.Add(UIGameWindow.Instance!.Icons.Overflow).Active = true;
    }
}
