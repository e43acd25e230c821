namespace Hopreel.Common.Ui.Effects;

/// <summary>
/// How an element is shown or hidden. Default moves it from where it is now, Force moves it all the way from the opposite end, and Immediate skips the
/// animation.
/// </summary>
public enum UIAnimationMode
{
    Default = 0,
    Force = 1,
    Immediate = 2,
}

/// <summary>Moves a part of a window into view and out of it.</summary>
public abstract class UIElementBaseAnimation : Component
{
    public abstract bool IsAnimationPlaying { get; }

    public abstract void ShowElement(UIAnimationMode mode = UIAnimationMode.Default);

    public abstract void HideElement(UIAnimationMode mode = UIAnimationMode.Default);
}
