namespace Hopreel.Engine.Objects;

/// <summary>
/// The scenes of the app by name, each with the function that builds it. Loading a scene destroys the previous one, and all other
/// objects directly below the root, except those with <see cref="SceneObject.KeepAcrossScenes"/>.
/// </summary>
public sealed class Scenes
{
    readonly Dictionary<string, Func<SceneObject>> builders = [];

    /// <summary>Raised with the names of the previous and the new scene, after the components of the new one have started.</summary>
    public event Action<string, string>? Changed;

    /// <summary>The name of the current scene, or of the previous one while the components of a new scene start. Empty before the first scene.</summary>
    public string Active { get; private set; } = "";

    public SceneObject? Current { get; private set; }

    public IReadOnlyCollection<string> Names => builders.Keys;

    public void Register(string name, Func<SceneObject> build) => builders[name] = build;

    /// <summary>Replaces the current scene. If the name is unknown or the scene cannot be built, logs an error and keeps the current one.</summary>
    public void Load(string name)
    {
        if (!builders.TryGetValue(name, out var build))
        {
            App.Log.Error($"no scene \"{name}\"; known are {string.Join(", ", builders.Keys)}");
            return;
        }
        SceneObject scene;
        try
        {
            scene = build();
        }
        catch (Exception e)
        {
            App.Log.Error($"scene \"{name}\"", e);
            return;
        }

        foreach (var child in App.Root.Children.ToArray())
            if (!child.KeepAcrossScenes)
                child.Destroy();
        scene.Name = name;
        Current = scene;
        // The scene comes first, so it is drawn behind the objects that were kept.
        App.Root.Insert(0, scene);
        foreach (var component in scene.GetAllInChildren<Component>())
            component.StartNow();

        var previous = Active;
        Active = name;
        Changed.Raise(previous, name);
    }
}
