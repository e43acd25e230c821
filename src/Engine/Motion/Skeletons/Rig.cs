namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The parts of an animated character and its clips. Each rig is read once and shared by all skeletons that show it.</summary>
public sealed class Rig(string name, Log log)
{
    readonly HashSet<string> logged = [];

    public IReadOnlyCollection<string> ClipNames => Clips.Keys;

    /// <summary>The size of the character on the canvas.</summary>
    public Vector2 Size { get; init; } = new(100);

    /// <summary>The position of the root bone within <see cref="Size"/>: (0.5, 0) is the middle of the lower edge.</summary>
    public Vector2 Pivot { get; init; } = new(.5f);

    /// <summary>The names of all pictures that the rig can show, for loading them ahead of time.</summary>
    public IEnumerable<string> Pictures =>
        Slots
            .Select(slot => slot.Picture)
            .Concat(Clips.Values.SelectMany(clip => clip.Slots).SelectMany(slot => slot.Pictures).Select(change => change.Picture))
            .Concat(Skins.Values.SelectMany(skin => skin.Values))
            .Where(picture => picture.Length > 0)
            .Distinct();

    /// <summary>The bones. Parents come before their children.</summary>
    internal RigBone[] Bones { get; init; } = [];

    /// <summary>The slots in drawing order, from back to front.</summary>
    internal RigSlot[] Slots { get; init; } = [];

    /// <summary>The skins by name. Each maps the names of the pictures that it replaces to the names of their replacements.</summary>
    internal Dictionary<string, Dictionary<string, string>> Skins { get; init; } = [];

    internal Dictionary<string, RigClip> Clips { get; init; } = [];

    /// <summary>Returns a clip by its name, or null. The name can end with a skin: "walk_winter" is the clip "walk" in the skin "winter".</summary>
    internal RigClip? FindClip(string clip, out string? skin)
    {
        skin = null;
        if (Clips.TryGetValue(clip, out var found))
            return found;
        int cut = clip.LastIndexOf('_');
        if (cut < 0 || !Skins.ContainsKey(clip[(cut + 1)..]) || !Clips.TryGetValue(clip[..cut], out found))
            return null;
        skin = clip[(cut + 1)..];
        return found;
    }

    internal int FindBone(string bone) => Array.FindIndex(Bones, at => at.Name == bone);

    /// <summary>Logs a missing part, once for each part.</summary>
    internal void LogMissing(string what)
    {
        if (logged.Add(what))
            log.Error($"rig \"{name}\" has no {what}");
    }
}
