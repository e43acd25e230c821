namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The rigs of the content folder, each read when it is first asked for.</summary>
public static class Rigs
{
    static readonly PerRun<Dictionary<string, Rig>> read = new(() => []);

    /// <summary>A missing or broken rig says so once; an empty one stands in for it.</summary>
    public static Rig Get(string name)
    {
        if (read.Value.TryGetValue(name, out var rig)) return rig;
        string file = Path.Combine(App.Current.Settings.ContentFolder, "rigs", name + ".json");
        try { rig = RigReader.Read(name, File.ReadAllText(file), App.Log); }
        catch (Exception e)
        {
            App.Log.Error($"rig \"{name}\": {e.Message}");
            rig = new Rig(name, App.Log);
        }
        return read.Value[name] = rig;
    }
}
