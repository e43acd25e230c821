using System.Text.Json;
using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// Reads a rig from its JSON file; content/rigs/README.md describes the format. A reference to a part that does not exist
/// throws a <see cref="FormatException"/> that names the part.
/// </summary>
public sealed class RigReader
{
    const float DefaultBlendSeconds = .14f;

    static readonly JsonDocumentOptions handwritten = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    static readonly Dictionary<string, Ease> curves = new(StringComparer.OrdinalIgnoreCase)
    {
        ["smooth"] = Ease.InOutSine,
        ["linear"] = Ease.Linear,
        ["in"] = Ease.InQuad,
        ["out"] = Ease.OutQuad,
        ["over"] = Ease.OutBack,
        ["wind"] = Ease.InBack,
        ["spring"] = Ease.OutSpring,
        ["bounce"] = Ease.OutBounce,
        ["hold"] = Ease.Hold,
    };

    readonly Dictionary<string, int> bones = [],
        slots = [];
    readonly List<string> pictures = [];
    readonly string art;

    RigReader(string art) => this.art = art;

    /// <param name="open">Returns the text of a rig's file by the rig's name. Also called for the rig whose clips this one shares.</param>
    public static Rig Read(string name, Func<string, string> open, Log log)
    {
        using var document = JsonDocument.Parse(open(name), handwritten);
        var root = document.RootElement;
        var reader = new RigReader(Text(root, "art", ""));
        var bones = Members(root, "bones").Select(reader.ReadBone).ToArray();
        var masks = Members(root, "masks").ToDictionary(mask => mask.Name, mask => reader.ReadMask(mask.Value));
        var slots = Members(root, "slots").Select(slot => reader.ReadSlot(slot, masks)).ToArray();
        using var like = root.TryGetProperty("clipsOf", out var other) ? JsonDocument.Parse(open(other.GetString()!), handwritten) : null;
        var shared = like == null ? [] : reader.ReadClips(like.RootElement, [], isOther: true);
        return new Rig(name, log)
        {
            Size = Pair(root, "size", 100),
            Pivot = Pair(root, "pivot", .5f),
            Bones = bones,
            Slots = slots,
            Skins = Members(root, "skins").ToDictionary(skin => skin.Name, skin => reader.ReadSkin(skin.Value)),
            Clips = reader.ReadClips(root, shared),
        };
    }

    RigBone ReadBone(JsonProperty bone)
    {
        var data = bone.Value;
        int parent = data.TryGetProperty("parent", out var above) ? Index(bones, above, "bone") : -1;
        bones.Add(bone.Name, bones.Count);
        var sway = data.TryGetProperty("sway", out var loose) ? loose : default;
        return new(bone.Name, parent, new(Number(data, "x", 0), Number(data, "y", 0)), Number(data, "rotation", 0), Pair(data, "scale", 1))
        {
            SwayLength = Number(sway, "length", 0),
            SwingsPerSecond = Number(sway, "swings", 3),
            IsUpright = parent >= 0 && data.TryGetProperty("upright", out var upright) && upright.GetBoolean(),
        };
    }

    RigMask ReadMask(JsonElement mask)
    {
        string path = Text(mask, "path", "");
        return new(Index(bones, mask.GetProperty("bone"), "bone"), SKPath.ParseSvgPathData(path) ?? throw new FormatException($"\"{path}\" is no SVG path"));
    }

    RigSlot ReadSlot(JsonProperty slot, Dictionary<string, RigMask> masks)
    {
        var data = slot.Value;
        string picture = Picture(Text(data, "picture", slot.Name));
        slots.Add(slot.Name, slots.Count);
        pictures.Add(picture);
        int bone = Index(bones, Text(data, "bone", slot.Name), "bone");
        RigMask? mask = null;
        if (data.TryGetProperty("mask", out var maskName) && !masks.TryGetValue(maskName.GetString()!, out mask))
            throw new FormatException($"no mask \"{maskName}\"");
        return new(bone, picture, Pair(data, "pivot", 0), SKColor.Parse(Text(data, "colour", "#ffffff")), Number(data, "opacity", 1), mask);
    }

    Dictionary<string, string> ReadSkin(JsonElement skin) =>
        skin.EnumerateObject().ToDictionary(change => Picture(change.Name), change => Picture(change.Value.GetString()!));

    /// <param name="shared">
    /// The clips of another rig, which this rig uses too. If this rig has a clip with the same name, the clip's keys replace the shared keys of the
    /// same bones and slots. The shared keys of all other bones and slots remain.
    /// </param>
    /// <param name="isOther">Whether the clips are those of the other rig. They may animate parts that this rig does not have, which are left out.</param>
    Dictionary<string, RigClip> ReadClips(JsonElement owner, Dictionary<string, RigClip> shared, bool isOther = false)
    {
        var read = new Dictionary<string, RigClip>(shared);
        foreach (var clip in Members(owner, "clips"))
        {
            // A string in place of a clip is a second name for a clip further up, or for a shared one.
            if (clip.Value.ValueKind != JsonValueKind.String)
                read[clip.Name] = ReadClip(clip.Value, shared.GetValueOrDefault(clip.Name), isOther);
            else if (read.TryGetValue(clip.Value.GetString()!, out var named))
                read[clip.Name] = named;
            else
                throw new FormatException($"no clip \"{clip.Value}\" above \"{clip.Name}\"");
        }
        return read;
    }

    RigClip ReadClip(JsonElement clip, RigClip? shared, bool isOther)
    {
        float length = Number(clip, "length", shared?.Length ?? 0);
        if (!(length > 0))
            throw new FormatException("a clip needs a length above 0");
        // In clips of another rig, skips the keys of bones and slots that this rig does not have.
        var moved = Members(clip, "bones").Where(bone => !isOther || bones.ContainsKey(bone.Name)).Select(ReadBoneKeys).ToArray();
        var changed = Members(clip, "slots").Where(slot => !isOther || slots.ContainsKey(slot.Name)).Select(slot => ReadSlotKeys(slot, isOther)).ToArray();
        var events = Members(clip, "events").Select(at => new ClipEvent(at.Value.GetSingle(), at.Name)).Concat(shared?.Events ?? []);
        return new()
        {
            Length = length,
            Loops = clip.TryGetProperty("loop", out var loops) ? loops.GetBoolean() : shared?.Loops ?? false,
            BlendSeconds = Number(clip, "fade", shared?.BlendSeconds ?? DefaultBlendSeconds),
            Bones = [.. shared?.Bones.ExceptBy(moved.Select(keys => keys.Bone), keys => keys.Bone) ?? [], .. moved],
            Slots = [.. shared?.Slots.ExceptBy(changed.Select(keys => keys.Slot), keys => keys.Slot) ?? [], .. changed],
            Events = [.. events.OrderBy(at => at.Time)],
        };
    }

    BoneKeys ReadBoneKeys(JsonProperty bone) =>
        new(
            Index(bones, bone.Name, "bone"),
            Keys(bone.Value, "move"),
            Keys(bone.Value, "x"),
            Keys(bone.Value, "y"),
            Keys(bone.Value, "rotate"),
            Keys(bone.Value, "scale")
        );

    SlotKeys ReadSlotKeys(JsonProperty slot, bool isOther)
    {
        int index = Index(slots, slot.Name, "slot");
        return new(
            index,
            Keys(slot.Value, "opacity"),
            Changes(slot.Value, "order", name => isOther && !slots.ContainsKey(name) ? null : InFrontOf(name)),
            Changes(slot.Value, "picture", name => name.StartsWith('*') ? Variant(pictures[index], name[1..]) : Picture(name))
        );
    }

    // A key is [time, x, y, "curve"]. The curve is the easing from the previous key to this one; without it, "smooth". Without y, y is the same as x.
    ClipKeys? Keys(JsonElement owner, string name)
    {
        if (!owner.TryGetProperty(name, out var list))
            return null;
        int count = list.GetArrayLength();
        if (count == 0)
            return null;
        var times = new float[count];
        var values = new Vector2[count];
        var eases = new Ease[count];
        for (int i = 0; i < count; i++)
        {
            var key = list[i];
            int numbers = key.GetArrayLength();
            eases[i] = numbers > 2 && key[numbers - 1].ValueKind == JsonValueKind.String ? Curve(key[--numbers].GetString()!) : curves["smooth"];
            times[i] = key[0].GetSingle();
            if (i > 0 && times[i] <= times[i - 1])
                throw new FormatException($"the keys of \"{name}\" are not in order at {times[i]} s");
            values[i] = new(key[1].GetSingle());
            if (numbers > 2)
                values[i].Y = key[2].GetSingle();
        }
        return new(times, values, eases);
    }

    static (float, T)[] Changes<T>(JsonElement slot, string name, Func<string, T> read) =>
        slot.TryGetProperty(name, out var keys) ? [.. keys.EnumerateArray().Select(key => (key[0].GetSingle(), read(key[1].GetString()!)))] : [];

    // Returns the place in the drawing order just in front of the named slot. Null for an empty name, which stands for the original place.
    float? InFrontOf(string slot) => slot.Length > 0 ? Index(slots, slot, "slot") + .5f : null;

    // Returns the picture's path in content/art. An empty name stays empty, and means that no picture is shown.
    string Picture(string name) => name.Length == 0 || art.Length == 0 ? name : $"{art}/{name}";

    // "*-shut" stands for the slot's own picture with "-shut" added to its name. A slot without a picture stays empty.
    static string Variant(string picture, string ending) => picture.Length == 0 ? "" : picture + ending;

    static Ease Curve(string name) => curves.GetValueOrDefault(name) ?? throw new FormatException($"no curve \"{name}\"");

    static int Index(Dictionary<string, int> known, JsonElement name, string kind) => Index(known, name.GetString()!, kind);

    static int Index(Dictionary<string, int> known, string name, string kind) =>
        known.TryGetValue(name, out int index) ? index : throw new FormatException($"no {kind} \"{name}\"");

    static IEnumerable<JsonProperty> Members(JsonElement owner, string name) =>
        owner.TryGetProperty(name, out var value) ? value.EnumerateObject() : Enumerable.Empty<JsonProperty>();

    static string Text(JsonElement owner, string name, string otherwise) => owner.TryGetProperty(name, out var value) ? value.GetString()! : otherwise;

    static float Number(JsonElement owner, string name, float otherwise) =>
        owner.ValueKind == JsonValueKind.Object && owner.TryGetProperty(name, out var value) ? value.GetSingle() : otherwise;

    // Reads [x, y], or a single number for both.
    static Vector2 Pair(JsonElement owner, string name, float otherwise)
    {
        if (!owner.TryGetProperty(name, out var value))
            return new(otherwise);
        return value.ValueKind == JsonValueKind.Array ? new(value[0].GetSingle(), value[1].GetSingle()) : new(value.GetSingle());
    }
}
