namespace Hopreel.Engine;

/// <summary>Raises events. An exception in one listener is logged, and the other listeners are still called.</summary>
public static class Events
{
    public static void Raise(this Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener();
            }
            catch (Exception e)
            {
                App.Log.Error("event", e);
            }
        }
    }

    public static void Raise<T>(this Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                App.Log.Error("event", e);
            }
        }
    }

    public static void Raise<T1, T2>(this Action<T1, T2>? listeners, T1 first, T2 second)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(first, second);
            }
            catch (Exception e)
            {
                App.Log.Error("event", e);
            }
        }
    }

    /// <summary>Raises an event whose listeners are called only once. They are removed before the calls, so that they may subscribe again.</summary>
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
