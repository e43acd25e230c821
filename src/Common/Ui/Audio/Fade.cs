namespace Hopreel.Common.Ui.Audio;

/// <summary>Moves the volume of some sources up or down. A new fade takes the place of the one under way.</summary>
sealed class Fade(Component owner, params AudioSource[] sources)
{
    Routine? running;

    float Volume
    {
        get => sources[0].Volume;
        set
        {
            foreach (var source in sources) source.Volume = value;
        }
    }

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
        Volume = volume;
    }

    IEnumerator<Wait> Steps(float target, float seconds, float delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        while (seconds > 0 && Volume != target)
        {
            float step = App.Clock.Delta / seconds;
            Volume = Volume < target ? Math.Min(Volume + step, target) : Math.Max(Volume - step, target);
            yield return Wait.Frame;
        }
        Volume = target;
    }
}
