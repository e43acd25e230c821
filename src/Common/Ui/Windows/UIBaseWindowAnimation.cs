namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// The animation and the sounds with which a window opens and closes. If the window changes direction half-way, the animation continues from the current
/// position.
/// </summary>
public abstract class UIBaseWindowAnimation
{
    public AudioClipType OpenClipType { get; init; } = AudioClipType.DefaultWindowOpen;
    public AudioClipType CloseClipType { get; init; } = AudioClipType.DefaultWindowClose;

    /// <summary>Seconds to advance in this frame. Limited, so that the animation does not jump after a long frame.</summary>
    protected static float Step => Math.Min(App.Clock.RealDelta, 2 * App.FrameLength);

    public abstract bool IsAnimationPlaying { get; }

    public abstract void PlayOpenAnimation();
    public abstract void PlayCloseAnimation();

    /// <summary>Advances the animation by one frame.</summary>
    public abstract void UpdateAnimation();

    /// <summary>Jumps to the closed state.</summary>
    public abstract void HideImmediately();

    /// <summary>Jumps to the open state.</summary>
    public abstract void ShowImmediately();

    public void PlayOpenAudio() => AudioManager.PlayDefaultUISound(OpenClipType);

    public void PlayCloseAudio() => AudioManager.PlayDefaultUISound(CloseClipType);
}
