namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// A manager of which one lives at a time. It registers itself when it is created, calls <see cref="Init"/> once,
/// and a second copy ends itself. A manager with its own <see cref="Component.OnCreate"/> does without all that:
/// it becomes the instance when it is first asked for.
/// </summary>
public abstract class SceneSingleton<T> : Component where T : SceneSingleton<T>, new()
{
    static readonly PerRun<T?> instance = new(() => null);

    /// <summary>The live one, looked for in the scene when none is known. Never makes one.</summary>
    public static T? Instance
    {
        get
        {
            if (!HasInstance) instance.Value = FindInScene();
            return instance.Value;
        }
    }

    /// <summary>Whether one is known. Does not look for it.</summary>
    public static bool HasInstance => instance.Value.Exists();

    /// <summary>The live one, or a new one on an object of its own.</summary>
    public static T CreateInstance(bool keepAcrossScenes)
    {
        if (Instance is { } found) return found;
        var holder = App.Root.Add(new SceneObject(typeof(T).Name));
        var created = holder.AddComponent(new T());
        instance.Value = created;
        holder.KeepAcrossScenes = keepAcrossScenes;
        return created;
    }

    /// <summary>Brings the manager to life for as long as the app runs.</summary>
    public static void Wake() => CreateInstance(keepAcrossScenes: true);

    /// <summary>The manager's set-up.</summary>
    protected virtual void Init() { }

    protected override void OnCreate()
    {
        if (HasInstance && instance.Value != this)
        {
            Object.Destroy();
            return;
        }
        instance.Value = (T)this;
        Init();
    }

    protected override void OnDestroy()
    {
        if (instance.Value == this) instance.Value = null;
    }

    static T? FindInScene()
    {
        var found = App.Root.GetAllBelow<T>();
        if (found.Count > 1) App.Log.Info($"there should never be more than one {typeof(T).Name}; the scene has {found.Count}");
        return found.FirstOrDefault();
    }
}
