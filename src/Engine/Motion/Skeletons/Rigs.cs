namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The rigs under content/rigs, each read when it is first asked for.</summary>
public static class Rigs
{
    static readonly PerRun<Dictionary<string, Rig>> read = new(() =>
    {
        var rigs = new Dictionary<string, Rig>();
        App.Content.Changed += path => { if (path.StartsWith("rigs/")) rigs.Remove(path["rigs/".Length..]); };
        return rigs;
    });

    /// <summary>A missing or broken rig says so once; an empty one stands in for it.</summary>
    public static Rig Get(string name)
    {
        if (read.Value.TryGetValue(name, out var rig)) return rig;
        try
        {
            using var file = new StreamReader(App.Content.Open($"rigs/{name}.json"));
            rig = RigReader.Read(name, file.ReadToEnd(), App.Log);
        }
        catch (Exception e)
        {
            App.Log.Error($"rig \"{name}\": {e.Message}");
            rig = new Rig(name, App.Log);
        }
        return read.Value[name] = rig;
    }
}
