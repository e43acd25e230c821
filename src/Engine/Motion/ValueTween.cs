namespace Hopreel.Engine.Motion;

/// <summary>Changes a value gradually to a given end. The start value is read when the tween begins.</summary>
sealed class ValueTween<T>(Component? target, float seconds, Func<T> get, Action<T> set, T end, Func<T, T, float, T> between) : Tween(target, seconds)
{
    T start = default!;

    protected override void Begin() => start = get();

    protected override void Set(float part) => set(between(start, end, part));
}
