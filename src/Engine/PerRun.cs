namespace Hopreel.Engine;

/// <summary>
/// A class-wide value that belongs to the running app, not to the process: each app has its own,
/// made when it is first asked for. Keep the holder itself in a static readonly field.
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
            if (entry is Holder box) return box;
            // Creating may ask for other values and move the table, so look the entry up again.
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
