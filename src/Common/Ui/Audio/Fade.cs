namespace Hopreel.Common.Ui.Audio;

/// <summary>Fades the volume of some audio sources up or down. A new fade replaces the one in progress.</summary>
sealed class Fade(Component owner, params AudioSource[] sources)
{
    Routine? running;

    float Volume
    {
        get => sources[0].Volume;
        set
        {
            foreach (var source in sources)
                source.Volume = value;
        }
    }

    /// <param name="seconds">Seconds for a change of volume from 0 to 1. A smaller change takes less.</param>
    public void To(float target, float seconds, float delay)
    {
        running?.Stop();
        running = owner.Run(Steps(target, seconds, delay));
    }

    /// <summary>Sets the volume at once and ends a fade in progress.</summary>
    public void Set(float volume)
    {
        running?.Stop();
        Volume = volume;
    }

    IEnumerator<Wait> Steps(float target, float seconds, float delay)
    {
        if (delay > 0)
            yield return Wait.Seconds(delay);
        while (seconds > 0 && Volume != target)
        {
            float step = App.Clock.Delta / seconds;
            Volume = Volume < target ? Math.Min(Volume + step, target) : Math.Max(Volume - step, target);
            yield return Wait.Frame;
        }
        Volume = target;
    }
}
