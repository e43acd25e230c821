namespace Hopreel.Game.Ui.Windows;

/// <summary>Asks before the game ends.</summary>
public sealed partial class UIQuitGamePopup : UIPopupWindow
{
    /// <summary>The player means it.</summary>
    void EndGameAction() => App.Quit();
}
