namespace Hopreel.Common.Ui.Windows;

/// <summary>How a window opens and closes, with its sounds. Turned round half-way, it goes on from where it is.</summary>
public abstract class UIBaseWindowAnimation
{
    public AudioClipType OpenClipType { get; init; } = AudioClipType.DefaultWindowOpen;
    public AudioClipType CloseClipType { get; init; } = AudioClipType.DefaultWindowClose;

    /// <summary>The seconds of this frame. After a long one the animation goes on, rather than jump.</summary>
    protected static float Step => Math.Min(App.Clock.RealDelta, 2 * App.FrameLength);

    public abstract bool IsAnimationPlaying { get; }

    public abstract void PlayOpenAnimation();
    public abstract void PlayCloseAnimation();

    /// <summary>Goes one frame further.</summary>
    public abstract void UpdateAnimation();

    /// <summary>Jumps to the closed end.</summary>
    public abstract void HideImmediately();

    /// <summary>Jumps to the open end.</summary>
    public abstract void ShowImmediately();

    public void PlayOpenAudio() => AudioManager.PlayDefaultUISound(OpenClipType);

    public void PlayCloseAudio() => AudioManager.PlayDefaultUISound(CloseClipType);
}
