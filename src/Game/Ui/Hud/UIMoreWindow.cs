namespace Hopreel.Game.Ui.Hud;

/// <summary>The icons for which the map has no place.</summary>
public sealed class UIMoreWindow : UIBaseWindow
{
    protected internal override void Layout()
    {
        var icons = UIGameWindow.Instance!.Icons.Behind;
        icons.Active = true;
        Show(new PopupPanel("HUD.More.Title") { Children = [icons] });
    }
}
