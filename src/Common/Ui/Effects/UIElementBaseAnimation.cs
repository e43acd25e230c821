namespace Hopreel.Common.Ui.Effects;

/// <summary>As usual, from the other end whatever its place, or at once.</summary>
public enum UIAnimationMode { Default = 0, Force = 1, Immediate = 2 }

/// <summary>Brings a part of a window in and takes it away.</summary>
public abstract class UIElementBaseAnimation : Component
{
    public abstract bool IsAnimationPlaying { get; }

    public abstract void ShowElement(UIAnimationMode mode = UIAnimationMode.Default);

    public abstract void HideElement(UIAnimationMode mode = UIAnimationMode.Default);
}
