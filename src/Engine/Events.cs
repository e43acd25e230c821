namespace Hopreel.Engine;

/// <summary>Raising events so that one failing listener does not keep the others from hearing it.</summary>
public static class Events
{
    public static void Raise(this Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception e) { App.Log.Error("event", e); }
        }
    }

    public static void Raise<T>(this Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception e) { App.Log.Error("event", e); }
        }
    }

    public static void Raise<T1, T2>(this Action<T1, T2>? listeners, T1 first, T2 second)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(first, second); }
            catch (Exception e) { App.Log.Error("event", e); }
        }
    }

    /// <summary>Empties a one-shot event before calling its listeners, so that one may subscribe again from inside.</summary>
    public static void RaiseOnce(ref Action? listeners)
    {
        var called = listeners;
        listeners = null;
        called.Raise();
    }

    /// <inheritdoc cref="RaiseOnce(ref Action?)"/>
    public static void RaiseOnce<T>(ref Action<T>? listeners, T value)
    {
        var called = listeners;
        listeners = null;
        called.Raise(value);
    }
}
