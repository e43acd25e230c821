using System.Collections;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;

namespace Hopreel.Engine.Storage;

/// <summary>
/// JSON by field name. Public fields are stored in the order they are declared, properties are not; enumerations are
/// numbers; a missing text is written as "". Reading runs the constructor first, then present fields overwrite what it
/// set; unknown ones are skipped, and so is a null, also in a list.
/// <para><see cref="JsonIgnoreAttribute"/> leaves a field out, <see cref="JsonIncludeAttribute"/> takes a private one in.
/// A type that needs a step before storing or after reading implements <see cref="IJsonOnSerializing"/> or
/// <see cref="IJsonOnDeserialized"/>.</para>
/// </summary>
public static partial class FieldJson
{
    /// <summary>A text with more wrong values than this is something else.</summary>
    const int MostWrongValues = 1000;

    static readonly JsonSerializerOptions compact = CreateOptions();
    static readonly JsonSerializerOptions strict = new(compact) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };
    static readonly JsonDocumentOptions handwritten = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    public static string Write<T>(T value) => JsonSerializer.Serialize(value, compact);

    public static byte[] WriteBytes<T>(T value) => JsonSerializer.SerializeToUtf8Bytes(value, compact);

    /// <summary>Fails with a <see cref="JsonException"/> when the text is not such a value.</summary>
    public static T Read<T>(string json) => JsonSerializer.Deserialize<T>(json, compact) ?? throw Nothing(typeof(T));

    /// <inheritdoc cref="Read{T}(string)"/>
    public static T Read<T>(ReadOnlySpan<byte> utf8) => JsonSerializer.Deserialize<T>(utf8, compact) ?? throw Nothing(typeof(T));

    /// <summary>
    /// Reads all that fits and leaves out each value that does not, as if the text did not have it.
    /// Fails only when the text is no JSON, or JSON of something else.
    /// </summary>
    /// <param name="complain">Hears of each value left out, such as <c>items[2].price: "ten"</c>.</param>
    /// <param name="knowsAllNames">A name that the type does not have is a mistake too.</param>
    public static T ReadWhatFits<T>(string json, Action<string> complain, bool knowsAllNames = false) =>
        (T)ReadWhatFits(json, typeof(T), complain, knowsAllNames);

    /// <inheritdoc cref="ReadWhatFits{T}"/>
    public static object ReadWhatFits(string json, Type type, Action<string> complain, bool knowsAllNames = false)
    {
        var options = knowsAllNames ? strict : compact;
        JsonNode? tree = null;
        for (int wrongValues = 0; ; wrongValues++)
        {
            try { return (tree == null ? JsonSerializer.Deserialize(json, type, options) : tree.Deserialize(type, options)) ?? throw Nothing(type); }
            catch (JsonException e) when (e.Path != null && wrongValues < MostWrongValues)
            {
                tree ??= ToTree(JsonElement.Parse(json, handwritten))!;
                if (TakeOut(tree, e.Path) is not { } wrong) throw;
                complain(wrong);
            }
        }
    }

    /// <summary>One object out of several: the fields of each take the place of those before it.</summary>
    public static string Merge(IEnumerable<Dictionary<string, JsonElement>> objects)
    {
        var merged = new JsonObject();
        foreach (var (name, value) in objects.SelectMany(fields => fields)) merged[name] = ToTree(value);
        return merged.ToJsonString();
    }

    static JsonException Nothing(Type type) => new($"no {type.Name} in the text");

    static JsonSerializerOptions CreateOptions() => new()
    {
        IncludeFields = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
        // Settings are edited by hand.
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowOutOfOrderMetadataProperties = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepToFields } },
    };

    static void KeepToFields(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object) return;

        if (type.Type.IsAssignableTo(typeof(IHasMoreFields)))
        {
            foreach (var (name, part) in ((IHasMoreFields)type.CreateObject!()).MoreFields)
            {
                var member = type.CreateJsonPropertyInfo(part, name);
                member.Get = owner => ((IHasMoreFields)owner)[part];
                member.Set = (owner, value) => ((IHasMoreFields)owner)[part] = value!;
                type.Properties.Add(member);
            }
        }
        for (int i = type.Properties.Count - 1; i >= 0; i--)
        {
            var member = type.Properties[i];
            if (member.AttributeProvider is PropertyInfo property && !property.IsDefined(typeof(JsonIncludeAttribute))) type.Properties.RemoveAt(i);
            else if (type.Type == typeof(Vector2) || type.Type == typeof(Vector3)) member.Name = member.Name.ToLowerInvariant();
            else if (!member.PropertyType.IsValueType) TreatNulls(member);
        }
    }

    static void TreatNulls(JsonPropertyInfo member)
    {
        if (member.Set is { } set)
        {
            member.Set = (instance, value) =>
            {
                if (value == null) return;
                if (value is IList { IsFixedSize: false } list)
                    for (int i = list.Count - 1; i >= 0; i--)
                        if (list[i] == null) list.RemoveAt(i);
                set(instance, value);
            };
        }
        if (member.PropertyType == typeof(string) && member.Get is { } get) member.Get = instance => get(instance) ?? "";
    }

    static JsonNode? ToTree(JsonElement element)
    {
        if (element.ValueKind == JsonValueKind.Array) return new JsonArray([.. element.EnumerateArray().Select(ToTree)]);
        if (element.ValueKind != JsonValueKind.Object) return JsonValue.Create(element);
        var fields = new JsonObject();
        // Of a name that occurs twice the last one counts, as in every reading.
        foreach (var field in element.EnumerateObject()) fields[field.Name] = ToTree(field.Value);
        return fields;
    }

    // Takes the value at a path such as $.items[2].price out of the tree and tells what it was; null when there is none.
    static string? TakeOut(JsonNode tree, string path)
    {
        if (PathSteps().Matches(path).Select(step => step.Groups["name"].Value).ToArray() is not [.. var way, var last]) return null;
        JsonNode? owner = tree, value;
        foreach (string step in way) owner = owner is JsonArray list ? list[int.Parse(step)] : owner?[step];
        if (owner is JsonArray items)
        {
            value = items[int.Parse(last)];
            items.RemoveAt(int.Parse(last));
        }
        else
        {
            value = owner?[last];
            if (owner is not JsonObject fields || !fields.Remove(last)) return null;
        }
        return $"{path[2..]}: {value?.ToJsonString() ?? "null"}";
    }

    [GeneratedRegex(@"\.(?<name>[^.\[]+)|\['(?<name>.+?)'\]|\[(?<name>\d+)\]")]
    private static partial Regex PathSteps();
}
