namespace Hopreel.Common.Core.Foundation;

/// <summary>Runs delayed calls and routines that must outlive the window or scene that starts them. They cannot be cancelled.</summary>
public sealed class InvokeHelper : SceneSingleton<InvokeHelper>
{
    /// <summary>The only instance, created when it is first needed.</summary>
    public static new InvokeHelper Instance => CreateInstance(keepAcrossScenes: true);

    /// <summary>Calls the action after a delay in seconds of game time, but never before this method has returned.</summary>
    public static void Invoke(Action action, float seconds) => App.After(seconds, action);

    public static void Invoke<T>(Action<T> action, T argument, float seconds) => App.After(seconds, () => action(argument));

    public static void Invoke(Action action, Wait wait)
    {
        bool scheduled = false;
        Instance.Run(After(wait, () => scheduled, action));
        scheduled = true;
    }

    public static void Invoke(Action action, IEnumerator<Wait> routine) => Invoke(action, Wait.For(Instance.Run(routine)));

    public static void Invoke(IEnumerator<Wait> routine) => Instance.Run(routine);

    static IEnumerator<Wait> After(Wait wait, Func<bool> isScheduled, Action action)
    {
        yield return wait;
        // If the wait is over immediately, the action must still not run before Invoke has returned.
        yield return Wait.Until(isScheduled);
        action();
    }
}
