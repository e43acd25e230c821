namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>Loads the rigs in content/rigs, each when it is first needed.</summary>
public static class Rigs
{
    static readonly PerRun<Dictionary<string, Rig>> read = new(() =>
    {
        var rigs = new Dictionary<string, Rig>();
        // Clears all rigs, because other rigs may use the clips of the one that has changed.
        App.Content.Changed += path =>
        {
            if (path.StartsWith("rigs/"))
                rigs.Clear();
        };
        return rigs;
    });

    /// <summary>Returns a rig by its file name. A missing or broken one is logged once and replaced by an empty rig.</summary>
    public static Rig Get(string name)
    {
        if (read.Value.TryGetValue(name, out var rig))
            return rig;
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
