namespace Hopreel.Engine.Motion;

/// <summary>
/// All running tweens of an app. They are updated before the app's routines (coroutines), so that a routine that waits for as long
/// as a tween takes continues after the tween has ended.
/// </summary>
sealed class TweenSchedule
{
    readonly List<Tween> playing = [];

    public void Add(Tween tween) => playing.Add(tween);

    public void Step()
    {
        float scaled = App.Clock.Delta,
            real = App.Clock.RealDelta;
        // Tweens added by callbacks during this loop start in the next frame.
        int count = playing.Count;
        for (int i = 0; i < count; i++)
            playing[i].Step(scaled, real);
        playing.RemoveAll(static tween => tween.CanBeRemoved);
    }

    public void Kill(Component target, string? id, bool complete)
    {
        // Leaves out tweens that are added during this loop by the callbacks of completed tweens.
        for (int i = 0, count = playing.Count; i < count; i++)
            playing[i].Kill(target, id, complete);
    }
}
