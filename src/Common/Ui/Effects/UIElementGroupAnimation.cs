/*
 * Passes each call to show or hide on to the parts in their given order, without waiting for one
 * before starting the next.
 */
namespace Hopreel.Common.Ui.Effects;

/// <summary>Shows and hides several parts of a window together.</summary>
public sealed class UIElementGroupAnimation(params UIElementBaseAnimation[] childs) : UIElementBaseAnimation
{
    /// <summary>
    /// Stays true until the last part has finished, and is false for an empty group.
    /// </summary>
    public override bool IsAnimationPlaying => childs.Any(child => child.IsAnimationPlaying);

    public override void ShowElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        foreach (var child in childs)
            child.ShowElement(mode);
    }

    public override void HideElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        foreach (var child in childs)
            child.HideElement(mode);
    }
}
