namespace Hopreel.Common.Ui.Windows;

/// <summary>The whole window fades in and out, silently unless it is given sounds.</summary>
public sealed class UIFadeWindowAnimation : UIEvenWindowAnimation
{
    readonly SceneObject window;

    public UIFadeWindowAnimation(SceneObject window, float openSeconds, float closeSeconds) : base(openSeconds, closeSeconds)
    {
        this.window = window;
        OpenClipType = CloseClipType = AudioClipType.None;
    }

    protected override void Show(float share) => window.Opacity = share;
}
