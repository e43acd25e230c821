using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>A tooltip that opens a window, which asks the player for something.</summary>
public sealed class WindowTooltip(string window, Func<GameController, bool> isDue) : TooltipData(window, isDue)
{
    protected override bool CanShow => UIGameWindow.MayInterrupt && App.Templates.Has(Name);

    protected override void OnShow() => UIMainController.Instance.LoadWindow(Name)?.OpenWindowInQueue();
}
