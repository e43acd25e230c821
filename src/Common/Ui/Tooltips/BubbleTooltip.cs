using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>A few words beside a thing on the map or the HUD.</summary>
/// <param name="target">The thing's name.</param>
public sealed class BubbleTooltip(string textKey, string target, Func<GameController, bool> isDue) : TooltipData(textKey, isDue)
{
    public string TargetName => target;

    /// <summary>After which it goes by itself, if something waits for it.</summary>
    public float Seconds { get; init; } = float.PositiveInfinity;

    protected override bool CanShow => Target is { IsActive: true } or GoalSign { Active: true };

    SceneObject? Target => App.Root.Find(target) is { } found ? UIGameWindow.Instance?.Icons.PlaceOf(found) : null;

    protected override void OnShow() => UIGameWindow.Instance?.ShowBubble(Target!, Name, Seconds);
}
