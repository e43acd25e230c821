namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>What a character is made of and how it moves. Read once, shared by everyone who shows it.</summary>
public sealed class Rig(string name, Log log)
{
    readonly HashSet<string> told = [];

    public IReadOnlyCollection<string> ClipNames => Clips.Keys;

    /// <summary>The room it takes on the canvas.</summary>
    public Vector2 Size { get; init; } = new(100);

    /// <summary>Where in that room the root bone lies: (0.5, 0) is the middle of the lower edge.</summary>
    public Vector2 Pivot { get; init; } = new(.5f);

    /// <summary>Everything it may show, to be drawn ahead of time.</summary>
    public IEnumerable<string> Pictures =>
        Slots.Select(slot => slot.Picture)
            .Concat(Clips.Values.SelectMany(clip => clip.Slots).SelectMany(slot => slot.Pictures).Select(change => change.Picture))
            .Concat(Skins.Values.SelectMany(skin => skin.Values))
            .Where(picture => picture.Length > 0)
            .Distinct();

    /// <summary>Parents stand before their children.</summary>
    internal RigBone[] Bones { get; init; } = [];

    /// <summary>From back to front.</summary>
    internal RigSlot[] Slots { get; init; } = [];

    /// <summary>For each skin, which picture replaces which.</summary>
    internal Dictionary<string, Dictionary<string, string>> Skins { get; init; } = [];

    internal Dictionary<string, RigClip> Clips { get; init; } = [];

    /// <summary>A clip by its name, or by "clip_skin" for the same movement in another skin.</summary>
    internal RigClip? FindClip(string clip, out string? skin)
    {
        skin = null;
        if (Clips.TryGetValue(clip, out var found)) return found;
        int cut = clip.LastIndexOf('_');
        if (cut < 0 || !Skins.ContainsKey(clip[(cut + 1)..]) || !Clips.TryGetValue(clip[..cut], out found)) return null;
        skin = clip[(cut + 1)..];
        return found;
    }

    internal int FindBone(string bone) => Array.FindIndex(Bones, at => at.Name == bone);

    /// <summary>Says once that something is missing.</summary>
    internal void Miss(string what)
    {
        if (told.Add(what)) log.Error($"rig \"{name}\" has no {what}");
    }
}
