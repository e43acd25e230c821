namespace Hopreel.Common.Ui.Hud;

/// <summary>The icons for which the map has no place.</summary>
public sealed class UIMoreWindow : UIBaseWindow
{
    readonly PopupPanel panel = new("HUD.More.Title");

    protected internal override void Layout() => Show(panel);

    protected override void CreateWindow()
    {
        base.CreateWindow();
        panel.Add(UIGameWindow.Instance!.Icons.Behind).Active = true;
    }
}
