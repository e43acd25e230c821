namespace Hopreel.Engine;

/// <summary>
/// A static value that belongs to one app, not to the whole process: each app has its own, created on first use. So tests can run many
/// apps in one process. Keep the <see cref="PerRun{T}"/> itself in a static readonly field.
/// </summary>
public sealed class PerRun<T>(Func<T> create)
{
    readonly int slot = PerRunSlots.Next();

    public T Value
    {
        get => Box.Value;
        set => Box.Value = value;
    }

    Holder Box
    {
        get
        {
            ref var entry = ref App.Current.RunValue(slot);
            if (entry is Holder box)
                return box;
            // Looks up the slot again, because create() may use other PerRun values. That can replace the table to which the reference above belongs.
            var made = new Holder { Value = create() };
            App.Current.RunValue(slot) = made;
            return made;
        }
    }

    sealed class Holder : IDisposable
    {
        public required T Value;

        public void Dispose() => (Value as IDisposable)?.Dispose();
    }
}

static class PerRunSlots
{
    static int count;

    public static int Next() => Interlocked.Increment(ref count) - 1;
}
