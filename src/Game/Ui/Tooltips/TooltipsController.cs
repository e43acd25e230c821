using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Ui.Tooltips;

/// <summary>Tells and asks the player one thing at a time.</summary>
public static class TooltipsController
{
    /// <summary>Shows the first that is ready.</summary>
    public static void ShowTooltip()
    {
        var game = GameController.Instance!;
        MapParts.All.Tooltips.FirstOrDefault(tooltip => tooltip.IsReady(game))?.Show();
    }
}
