namespace Hopreel.Engine;

/// <summary>Scenes by name. Each is built by a function; loading one ends the others, except objects that stay.</summary>
public sealed class Scenes
{
    readonly Dictionary<string, Func<SceneObject>> builders = [];
    readonly Dictionary<string, SceneObject> loaded = [];

    /// <summary>Previous and new scene, after the new one's objects have started.</summary>
    public event Action<string, string>? Changed;

    public string Active { get; private set; } = "";

    public IReadOnlyCollection<string> Names => builders.Keys;

    public void Register(string name, Func<SceneObject> build) => builders[name] = build;

    public bool IsLoaded(string name) => loaded.ContainsKey(name);

    public SceneObject? Get(string name) => loaded.GetValueOrDefault(name);

    public void Load(string name, bool beside = false)
    {
        if (!builders.TryGetValue(name, out var build))
        {
            App.Log.Error($"no scene \"{name}\"; known are {string.Join(", ", builders.Keys)}");
            return;
        }

        if (!beside) ClearAll();
        SceneObject scene;
        try { scene = build(); }
        catch (Exception e)
        {
            App.Log.Error($"scene \"{name}\"", e);
            return;
        }
        scene.Name = name;
        loaded[name] = scene;
        // Scenes lie behind everything that stands on its own.
        App.Root.Insert(loaded.Count - 1, scene);
        foreach (var component in scene.GetAllBelow<Component>()) component.StartNow();

        if (beside) return;
        var previous = Active;
        Active = name;
        Changed.Raise(previous, name);
    }

    /// <summary>Loads in a later frame, once that is allowed; until then its progress stops at 0.9.</summary>
    public SceneLoad LoadLater(string name, bool beside = false) => new(name, beside);

    public void Unload(string name)
    {
        if (loaded.Remove(name, out var scene)) scene.Destroy();
    }

    void ClearAll()
    {
        loaded.Clear();
        foreach (var child in App.Root.Children.ToArray())
            if (!child.KeepAcrossScenes) child.Destroy();
    }
}
