namespace Hopreel.Engine.Motion;

/// <summary>All tweens that play in a run. They go before its routines, so whoever waits as long as a tween takes finds it ended.</summary>
sealed class TweenSchedule
{
    readonly List<Tween> playing = [];

    public void Add(Tween tween) => playing.Add(tween);

    public void Step()
    {
        float scaled = App.Clock.Delta, real = App.Clock.RealDelta;
        // Those that begin during this pass wait for the next frame.
        int count = playing.Count;
        for (int i = 0; i < count; i++) playing[i].Step(scaled, real);
        playing.RemoveAll(static tween => tween.HasLeft);
    }

    public void Kill(Component target, string? id, bool complete)
    {
        // Its callbacks may begin others.
        for (int i = 0, count = playing.Count; i < count; i++) playing[i].Kill(target, id, complete);
    }
}
