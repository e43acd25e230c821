namespace Hopreel.Common.Ui.Tooltips;

/// <summary>Tells and asks the player one thing at a time.</summary>
public static class TooltipsController
{
    /// <summary>Shows the most important that is ready.</summary>
    public static void ShowTooltip()
    {
        var game = GameController.Instance!;
        MapParts.All.Tooltips.Where(tooltip => tooltip.IsReady(game)).MaxBy(tooltip => tooltip.Importance)?.Show();
    }

    /// <summary>Tells the player about a thing before he sees what it does. False if there is nothing that he has not heard.</summary>
    public static bool Introduce(string thing)
    {
        var game = GameController.Instance!;
        var tooltip = MapParts.All.Tooltips.FirstOrDefault(tooltip => tooltip is BubbleTooltip bubble && bubble.TargetName == thing && tooltip.IsReady(game));
        tooltip?.Show();
        return tooltip != null;
    }

    /// <summary>Notes that the player is told this now. False if he has been before.</summary>
    public static bool Note(string textKey) =>
        StorageController.Part<TooltipsData>().shown.TryAdd(textKey, new() { times = 1, lastTime = DateTimeUtils.GetCurrentTime() });

    /// <summary>The player has found a thing by himself: a bubble that would point at it now never comes.</summary>
    public static void LeaveOut(string found)
    {
        foreach (var tooltip in MapParts.All.Tooltips)
            if (tooltip is BubbleTooltip bubble && bubble.TargetName == found) tooltip.Drop(GameController.Instance!);
    }
}
