namespace Hopreel.Common.Core.Foundation;

/// <summary>Calls and routines that outlive the window or scene that starts them. None can be taken back.</summary>
public sealed class InvokeHelper : SceneSingleton<InvokeHelper>
{
    /// <summary>The one host, made when it is first needed.</summary>
    public static new InvokeHelper Instance => CreateInstance(keepAcrossScenes: true);

    /// <summary>After some game time, and never inside this call.</summary>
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
        // A wait that is over at once must not call back from inside the call that asks for it.
        yield return Wait.Until(isScheduled);
        action();
    }
}
