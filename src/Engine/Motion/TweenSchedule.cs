namespace Hopreel.Engine.Motion;

/// <summary>All tweens that play in a run, after its routines and before its components.</summary>
sealed class TweenSchedule
{
    readonly List<Tween> playing = [];

    public IReadOnlyList<Tween> Playing => playing;

    public void Add(Tween tween)
    {
        if (!playing.Contains(tween)) playing.Add(tween);
    }

    public void Remove(Tween tween) => playing.Remove(tween);

    public void Step()
    {
        float scaled = App.Clock.Delta, real = App.Clock.RealDelta;
        // Those that begin during this pass wait for the next frame.
        int count = playing.Count;
        for (int i = 0; i < count && i < playing.Count; i++) playing[i].Step(scaled, real);
        playing.RemoveAll(static tween => tween.IsDone);
    }
}
