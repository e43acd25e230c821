using Hopreel.Game.Ui.Audio;

namespace Hopreel.Game.Ui.Windows;

/// <summary>How a window opens and closes, with its sounds.</summary>
public abstract class UIBaseWindowAnimation
{
    public AudioClipType OpenClipType { get; init; } = AudioClipType.DefaultWindowOpen;
    public AudioClipType CloseClipType { get; init; } = AudioClipType.DefaultWindowClose;

    public abstract bool IsAnimationPlaying { get; }

    public abstract void PlayOpenAnimation();
    public abstract void PlayCloseAnimation();

    /// <summary>Jumps to the closed end.</summary>
    public abstract void HideImmediately();

    /// <summary>Jumps to the open end.</summary>
    public abstract void ShowImmediately();

    /// <summary>Takes a running animation to its end.</summary>
    public abstract void StopAnimation();

    protected void PlayOpenAudio() => AudioManager.Instance?.PlayDefaultUISound(OpenClipType);

    protected void PlayCloseAudio() => AudioManager.Instance?.PlayDefaultUISound(CloseClipType);
}
