namespace Hopreel.Engine.Objects;

/// <summary>
/// Behaviour of a scene object. Its methods are called in this order: OnCreate, once, when the object joins the running scene, even if
/// it is inactive; OnEnable and OnDisable, whenever <see cref="IsRunning"/> changes; OnStart, once, before the first update; OnUpdate and
/// OnLateUpdate, in every frame while it is running; OnDestroy, if OnCreate was called. An exception in one of them is logged, and the later
/// calls still follow.
/// </summary>
public abstract class Component
{
    bool created,
        started;
    int lastUpdateFrame;
    List<Routine>? routines;
    Action? destroyActions;

    /// <summary>The object that this component belongs to.</summary>
    public SceneObject Object { get; internal set; } = null!;

    /// <summary>Whether the component belongs to an active object of the running scene.</summary>
    public bool IsRunning { get; private set; }

    public bool IsDestroyed { get; private set; }

    internal int UpdateIndex = -1;

    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    protected virtual void OnStart() { }

    protected virtual void OnUpdate() { }

    protected virtual void OnLateUpdate() { }

    protected virtual void OnDisable() { }

    protected virtual void OnDestroy() { }

    /// <summary>
    /// Starts a routine (coroutine) and runs it up to its first wait. The routine ends when this component stops running. If the component is not
    /// running now, the routine does not start.
    /// </summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        var routine = new Routine(this, steps);
        if (!IsRunning)
        {
            App.Log.Warn($"{this} is not active: its routine does not start");
            routine.Stop();
            return routine;
        }
        (routines ??= []).Add(routine);
        routine.Step();
        if (routine.IsDone)
            RemoveRoutine(routine);
        else
            App.Current.Routines.Add(routine);
        return routine;
    }

    public void StopRoutines()
    {
        if (routines == null)
            return;
        var stopped = routines;
        routines = null;
        foreach (var routine in stopped)
            routine.Stop();
    }

    /// <summary>Adds an action to run when this component is destroyed, such as unsubscribing from an event.</summary>
    protected void WhenDestroyed(Action action) => destroyActions += action;

    public override string ToString() => $"{GetType().Name} on \"{Object?.Name}\"";

    internal void RemoveRoutine(Routine routine) => routines?.Remove(routine);

    internal void Create()
    {
        if (created || IsDestroyed)
            return;
        created = true;
        CallSafely(OnCreate, nameof(OnCreate));
    }

    internal void RefreshRunning()
    {
        bool run = created && !IsDestroyed && Object.IsActiveInTree;
        if (run == IsRunning)
            return;
        IsRunning = run;
        if (run)
        {
            App.Current.Updates.Add(this);
            CallSafely(OnEnable, nameof(OnEnable));
        }
        else
        {
            StopRoutines();
            App.Current.Updates.Remove(this);
            CallSafely(OnDisable, nameof(OnDisable));
        }
    }

    internal void StartAndUpdate()
    {
        // Skips a component that was already updated in this frame. A component is reached twice if it is disabled and enabled again
        // during the update, because enabling adds it to the end of the list.
        if (lastUpdateFrame == App.Clock.Frame)
            return;
        lastUpdateFrame = App.Clock.Frame;
        try
        {
            if (!started)
            {
                started = true;
                OnStart();
                if (!IsRunning)
                    return;
            }
            OnUpdate();
        }
        catch (Exception e)
        {
            App.Log.Error($"update of {this}", e);
        }
    }

    internal void StartNow()
    {
        if (started || !IsRunning)
            return;
        started = true;
        CallSafely(OnStart, nameof(OnStart));
    }

    internal void LateUpdate()
    {
        if (!started)
            return;
        try
        {
            OnLateUpdate();
        }
        catch (Exception e)
        {
            App.Log.Error($"late update of {this}", e);
        }
    }

    internal void End()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        if (!created)
            return;
        RefreshRunning();
        CallSafely(OnDestroy, nameof(OnDestroy));
        destroyActions.Raise();
    }

    void CallSafely(Action step, string name)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            App.Log.Error($"{name} of {this}", e);
        }
    }
}

public static class ComponentExistence
{
    /// <summary>Whether the component is neither null nor destroyed.</summary>
    public static bool Exists([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };

    /// <summary>Returns null in place of a destroyed component, so that <c>?.</c> skips it.</summary>
    public static T? OrNull<T>(this T? component)
        where T : Component => component.Exists() ? component : null;
}
