namespace Hopreel.Game.Ui.Audio;

/// <summary>Moves a source's volume up or down. A new fade takes the place of the one under way.</summary>
sealed class Fade(AudioSource source, Component owner)
{
    Routine? running;

    /// <param name="seconds">What a change of the whole volume takes.</param>
    public void To(float target, float seconds, float delay)
    {
        running?.Stop();
        running = owner.Run(Steps(target, seconds, delay));
    }

    /// <summary>Sets the volume at once.</summary>
    public void Set(float volume)
    {
        running?.Stop();
        source.Volume = volume;
    }

    IEnumerator<Wait> Steps(float target, float seconds, float delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        while (seconds > 0 && source.Volume != target)
        {
            float step = App.Clock.Delta / seconds;
            source.Volume = source.Volume < target ? Math.Min(source.Volume + step, target) : Math.Max(source.Volume - step, target);
            yield return Wait.Frame;
        }
        source.Volume = target;
    }
}
