namespace Hopreel.Common.Ui.Windows;

/// <summary>Fades the whole window in and out. It is silent unless it is given sounds.</summary>
public sealed class UIFadeWindowAnimation : UIEvenWindowAnimation
{
    readonly SceneObject window;

    public UIFadeWindowAnimation(SceneObject window, float openSeconds, float closeSeconds)
        : base(openSeconds, closeSeconds)
    {
        this.window = window;
        OpenClipType = CloseClipType = AudioClipType.None;
    }

    protected override void Show(float share) => window.Opacity = share;
}
