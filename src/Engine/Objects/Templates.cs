namespace Hopreel.Engine.Objects;

/// <summary>What can be built by name: windows, rows, effects, whole scenes. Names count to the letter.</summary>
public sealed class Templates
{
    readonly SortedDictionary<string, Func<SceneObject>> builders = new(StringComparer.Ordinal);

    public IReadOnlyCollection<string> Names => builders.Keys;

    public void Register(string name, Func<SceneObject> build) => builders[name] = build;

    public bool Has(string name) => builders.ContainsKey(name);

    /// <summary>A new object, on no parent yet; null, with the reason in the log, for an unknown name or one that fails to build.</summary>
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
