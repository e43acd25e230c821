namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The rigs under content/rigs, each read when it is first asked for.</summary>
public static class Rigs
{
    static readonly PerRun<Dictionary<string, Rig>> read = new(() =>
    {
        var rigs = new Dictionary<string, Rig>();
        // Also those that share its clips.
        App.Content.Changed += path => { if (path.StartsWith("rigs/")) rigs.Clear(); };
        return rigs;
    });

    /// <summary>A missing or broken rig says so once; an empty one stands in for it.</summary>
    public static Rig Get(string name)
    {
        if (read.Value.TryGetValue(name, out var rig)) return rig;
        try
        {
            rig = RigReader.Read(name, Open, App.Log);
        }
        catch (Exception e)
        {
            App.Log.Error($"rig \"{name}\": {e.Message}");
            rig = new Rig(name, App.Log);
        }
        return read.Value[name] = rig;
    }

    static string Open(string name)
    {
        using var file = new StreamReader(App.Content.Open($"rigs/{name}.json"));
        return file.ReadToEnd();
    }
}
