namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// Base class of managers that exist only once. A new instance registers itself and then calls <see cref="Init"/>. If another instance exists already, the
/// new one destroys its own object instead. A manager that overrides <see cref="Component.OnCreate"/> without calling the base method skips all this, and is
/// registered when <see cref="Instance"/> is first read.
/// </summary>
public abstract class SceneSingleton<T> : Component
    where T : SceneSingleton<T>, new()
{
    static readonly PerRun<T?> instance = new(() => null);

    /// <summary>
    /// The existing instance. Searches the scene if none is registered. Never creates one. Null if there is none, although the type does not say so: almost all
    /// managers exist as long as the game runs, so their callers need no check.
    /// </summary>
    public static T Instance
    {
        get
        {
            if (!HasInstance)
                instance.Value = FindInScene();
            return instance.Value!;
        }
    }

    /// <summary>Whether an instance is registered. Does not search the scene.</summary>
    public static bool HasInstance => instance.Value.Exists();

    /// <summary>Returns the existing instance, or creates one on a new object.</summary>
    /// <param name="keepAcrossScenes">Whether a new instance survives a change of scene.</param>
    public static T CreateInstance(bool keepAcrossScenes)
    {
        if (Instance is { } found)
            return found;
        var holder = App.Root.Add(new SceneObject(typeof(T).Name));
        var created = holder.AddComponent(new T());
        instance.Value = created;
        holder.KeepAcrossScenes = keepAcrossScenes;
        return created;
    }

    /// <summary>Creates the manager, if it does not exist yet, for as long as the app runs.</summary>
    public static void EnsureCreated() => CreateInstance(keepAcrossScenes: true);

    /// <summary>Sets up the manager. Called once, when it is created.</summary>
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
        if (instance.Value == this)
            instance.Value = null;
    }

    static T? FindInScene()
    {
        var found = App.Root.GetAllInChildren<T>();
        if (found.Count > 1)
            App.Log.Info($"there should never be more than one {typeof(T).Name}; the scene has {found.Count}");
        return found.FirstOrDefault();
    }
}
