namespace Hopreel.Engine.Objects;

/// <summary>Builds objects by name: windows, rows, effects, whole scenes. Names are case-sensitive.</summary>
public sealed class Templates
{
    readonly SortedDictionary<string, Func<SceneObject>> builders = new(StringComparer.Ordinal);

    public IReadOnlyCollection<string> Names => builders.Keys;

    public void Register(string name, Func<SceneObject> build) => builders[name] = build;

    public bool Has(string name) => builders.ContainsKey(name);

    /// <summary>Builds an object and returns it without a parent. If the name is unknown or building fails, logs the reason and returns null.</summary>
    public SceneObject? Build(string name)
    {
        if (!builders.TryGetValue(name, out var build))
        {
            App.Log.Warn($"no template \"{name}\"");
            return null;
        }
        try
        {
            var built = build();
            built.Name = name;
            return built;
        }
        catch (Exception e)
        {
            App.Log.Error($"template \"{name}\"", e);
            return null;
        }
    }
}
