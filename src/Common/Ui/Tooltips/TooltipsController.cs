namespace Hopreel.Common.Ui.Tooltips;

/// <summary>Shows the tooltips, one at a time.</summary>
public static class TooltipsController
{
    /// <summary>Shows the most important tooltip that is ready, if any.</summary>
    public static void ShowTooltip()
    {
        var game = GameController.Instance;
        MapParts.All.Tooltips.Where(tooltip => tooltip.IsReady(game)).MaxBy(tooltip => tooltip.Importance)?.Show();
    }

    /// <summary>
    /// Shows the tooltip that explains an object. Call this before the object shows something that a new player would not understand. Returns false if no
    /// tooltip for this object is ready.
    /// </summary>
    public static bool TryShowTooltipOf(string thing)
    {
        var game = GameController.Instance;
        var tooltip = MapParts.All.Tooltips.FirstOrDefault(tooltip => tooltip is BubbleTooltip bubble && bubble.TargetName == thing && tooltip.IsReady(game));
        tooltip?.Show();
        return tooltip != null;
    }

    /// <summary>Records that the player sees an explanation now. Returns false if they have seen the same one before.</summary>
    public static bool TryMarkAsTold(string textKey) =>
        StorageController.Part<TooltipsData>().shown.TryAdd(textKey, new() { times = 1, lastTime = DateTimeUtils.GetCurrentTime() });

    /// <summary>Call this when the player has found an object by themselves. Records the tooltips that are due for this object as shown.</summary>
    public static void MarkAsKnown(string found)
    {
        foreach (var tooltip in MapParts.All.Tooltips)
            if (tooltip is BubbleTooltip bubble && bubble.TargetName == found)
                tooltip.MarkAsKnown(GameController.Instance);
    }
}
