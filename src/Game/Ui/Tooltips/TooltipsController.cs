using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Ui.Tooltips;

/// <summary>Tells and asks the player one thing at a time.</summary>
public static class TooltipsController
{
    /// <summary>Shows the most important that is ready.</summary>
    public static void ShowTooltip()
    {
        var game = GameController.Instance!;
        MapParts.All.Tooltips.Where(tooltip => tooltip.IsReady(game)).MaxBy(tooltip => tooltip.Importance)?.Show();
    }

    /// <summary>The player has found a thing by himself: a bubble that would point at it now never comes.</summary>
    public static void LeaveOut(string found)
    {
        foreach (var tooltip in MapParts.All.Tooltips)
            if (tooltip is BubbleTooltip bubble && bubble.TargetName == found) tooltip.Drop(GameController.Instance!);
    }
}
