using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>A tooltip that shows a text in a bubble, beside an object on the map or in the HUD.</summary>
/// <param name="target">Name of the object that the bubble points at.</param>
public sealed class BubbleTooltip(string textKey, string target, Func<GameController, bool> isDue) : TooltipData(textKey, isDue)
{
    public string TargetName => target;

    /// <summary>Seconds until the bubble closes by itself. Set this if something else waits for the end of the tooltip.</summary>
    public float Seconds { get; init; } = float.PositiveInfinity;

    protected override bool CanShow => Target is { IsActiveInTree: true } or GoalSign { Active: true };

    SceneObject? Target => App.Root.Find(target) is { } found ? UIGameWindow.Instance?.Icons.GetBubbleTarget(found) : null;

    protected override void OnShow() => UIGameWindow.Instance?.ShowBubble(Target!, Name, Seconds);
}
