namespace Hopreel.Engine.Objects;

/// <summary>Scenes by name, each built by a function. Loading one ends the one before, and all objects that do not stay.</summary>
public sealed class Scenes
{
    readonly Dictionary<string, Func<SceneObject>> builders = [];

    /// <summary>Previous and new scene, after the new one's objects have started.</summary>
    public event Action<string, string>? Changed;

    /// <summary>The name of the present scene.</summary>
    public string Active { get; private set; } = "";

    public SceneObject? Current { get; private set; }

    public IReadOnlyCollection<string> Names => builders.Keys;

    public void Register(string name, Func<SceneObject> build) => builders[name] = build;

    /// <summary>A scene that is unknown or fails to build is logged, and the present one stays.</summary>
    public void Load(string name)
    {
        if (!builders.TryGetValue(name, out var build))
        {
            App.Log.Error($"no scene \"{name}\"; known are {string.Join(", ", builders.Keys)}");
            return;
        }
        SceneObject scene;
        try { scene = build(); }
        catch (Exception e)
        {
            App.Log.Error($"scene \"{name}\"", e);
            return;
        }

        foreach (var child in App.Root.Children.ToArray())
            if (!child.KeepAcrossScenes) child.Destroy();
        scene.Name = name;
        Current = scene;
        // Behind everything that stands on its own.
        App.Root.Insert(0, scene);
        foreach (var component in scene.GetAllBelow<Component>()) component.StartNow();

        var previous = Active;
        Active = name;
        Changed.Raise(previous, name);
    }
}
