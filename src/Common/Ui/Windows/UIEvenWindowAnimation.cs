namespace Hopreel.Common.Ui.Windows;

/// <summary>Base class of animations that take a fixed time to open a window and to close it. They can be reversed at any moment.</summary>
public abstract class UIEvenWindowAnimation(float openSeconds, float closeSeconds) : UIBaseWindowAnimation
{
    float shown,
        target;

    public override bool IsAnimationPlaying => shown != target;

    public override void PlayOpenAnimation()
    {
        target = 1;
        PlayOpenAudio();
    }

    public override void PlayCloseAnimation()
    {
        target = 0;
        PlayCloseAudio();
    }

    public override void UpdateAnimation() => Set(Math.Clamp(shown + Step / (target > 0 ? openSeconds : -closeSeconds), 0, 1));

    public override void HideImmediately() => Set(target = 0);

    public override void ShowImmediately() => Set(target = 1);

    /// <param name="share">How far the window is open, 0 to 1.</param>
    protected abstract void Show(float share);

    void Set(float share)
    {
        shown = share;
        Show(share);
    }
}
