using System.Collections;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Hopreel.Engine.Storage;

/// <summary>
/// Converts objects to JSON and back. Public fields are stored, in the order of their declaration; properties are not. Enumerations are
/// stored as numbers, colours as "#aarrggbb" (or "#rrggbb" in files written by hand), and a null string as "". Reading runs the constructor
/// first; then the fields in the JSON overwrite its values.
/// Unknown fields are skipped, and so are nulls for strings, lists and other objects, also within lists and dictionaries.
/// <para><see cref="JsonIgnoreAttribute"/> excludes a field, <see cref="JsonIncludeAttribute"/> includes a private one or a property.
/// Types that need a step before writing or after reading implement <see cref="IJsonOnSerializing"/> or
/// <see cref="IJsonOnDeserialized"/>.</para>
/// </summary>
public static partial class FieldJson
{
    /// <summary>If more values than this are wrong, reading fails, because the JSON was probably written for another type.</summary>
    const int MaxWrongValues = 1000;

    static readonly JsonSerializerOptions compact = CreateOptions();
    static readonly JsonSerializerOptions strict = new(compact) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };
    static readonly JsonDocumentOptions handwritten = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    public static string Write<T>(T value) => JsonSerializer.Serialize(value, compact);

    public static byte[] WriteBytes<T>(T value) => JsonSerializer.SerializeToUtf8Bytes(value, compact);

    /// <summary>Reads a value. Throws a <see cref="JsonException"/> if the JSON does not contain one of this type.</summary>
    public static T Read<T>(string json) => JsonSerializer.Deserialize<T>(json, compact) ?? throw MissingValue(typeof(T));

    /// <inheritdoc cref="Read{T}(string)"/>
    public static T Read<T>(ReadOnlySpan<byte> utf8) => JsonSerializer.Deserialize<T>(utf8, compact) ?? throw MissingValue(typeof(T));

    /// <summary>
    /// Reads all values that have the right type. Values of a wrong type are skipped, as if they were missing in the JSON.
    /// Throws only if the text is not JSON at all, or if it was written for another type.
    /// </summary>
    /// <param name="reportSkipped">Called for each skipped value, with a text such as <c>items[2].price: "ten"</c>.</param>
    /// <param name="rejectUnknownFields">Whether fields that the type does not have are reported too. They are skipped in any case.</param>
    public static T ReadWhatFits<T>(string json, Action<string> reportSkipped, bool rejectUnknownFields = false) =>
        (T)ReadWhatFits(json, typeof(T), reportSkipped, rejectUnknownFields);

    /// <inheritdoc cref="ReadWhatFits{T}"/>
    public static object ReadWhatFits(string json, Type type, Action<string> reportSkipped, bool rejectUnknownFields = false)
    {
        var options = rejectUnknownFields ? strict : compact;
        JsonNode? tree = null;
        for (int wrongValues = 0; ; wrongValues++)
        {
            try
            {
                return (tree == null ? JsonSerializer.Deserialize(json, type, options) : tree.Deserialize(type, options)) ?? throw MissingValue(type);
            }
            catch (JsonException e) when (e.Path != null && wrongValues < MaxWrongValues)
            {
                tree ??= ToTree(JsonElement.Parse(json, handwritten))!;
                if (RemoveValue(tree, e.Path) is not { } wrong)
                    throw;
                reportSkipped(wrong);
            }
        }
    }

    /// <summary>Merges several objects into one. If a field occurs more than once, the last one counts.</summary>
    public static string Merge(IEnumerable<Dictionary<string, JsonElement>> objects)
    {
        var merged = new JsonObject();
        foreach (var (name, value) in objects.SelectMany(fields => fields))
            merged[name] = ToTree(value);
        return merged.ToJsonString();
    }

    static JsonException MissingValue(Type type) => new($"the JSON contains no {type.Name}");

    static JsonSerializerOptions CreateOptions() =>
        new()
        {
            IncludeFields = true,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
            NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
            // Allows trailing commas and comments, because settings files are edited by hand.
            AllowTrailingCommas = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowOutOfOrderMetadataProperties = true,
            Converters = { new ColourConverter() },
            TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepToFields } },
        };

    static void KeepToFields(JsonTypeInfo type)
    {
        if (type.Kind is JsonTypeInfoKind.Enumerable or JsonTypeInfoKind.Dictionary)
            type.OnDeserialized += RemoveNulls;
        if (type.Kind != JsonTypeInfoKind.Object)
            return;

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
            if (member.AttributeProvider is PropertyInfo property && !property.IsDefined(typeof(JsonIncludeAttribute)))
                type.Properties.RemoveAt(i);
            else if (type.Type == typeof(Vector2) || type.Type == typeof(Vector3))
                member.Name = member.Name.ToLowerInvariant();
            else if (!member.PropertyType.IsValueType)
                TreatNulls(member);
        }
    }

    static void TreatNulls(JsonPropertyInfo member)
    {
        if (member.Set is { } set)
        {
            member.Set = (instance, value) =>
            {
                if (value != null)
                    set(instance, value);
            };
        }
        if (member.PropertyType == typeof(string) && member.Get is { } get)
            member.Get = instance => get(instance) ?? "";
    }

    static void RemoveNulls(object collection)
    {
        if (collection is IDictionary rows)
            foreach (var key in rows.Keys.Cast<object>().Where(key => rows[key] == null).ToArray())
                rows.Remove(key);
        if (collection is IList { IsFixedSize: false } list)
            for (int i = list.Count - 1; i >= 0; i--)
                if (list[i] == null)
                    list.RemoveAt(i);
    }

    static JsonNode? ToTree(JsonElement element)
    {
        if (element.ValueKind == JsonValueKind.Array)
            return new JsonArray([.. element.EnumerateArray().Select(ToTree)]);
        if (element.ValueKind != JsonValueKind.Object)
            return JsonValue.Create(element);
        var fields = new JsonObject();
        // If a name occurs twice, the last one counts, as it does for JsonSerializer.
        foreach (var field in element.EnumerateObject())
            fields[field.Name] = ToTree(field.Value);
        return fields;
    }

    // Removes the value at a path such as $.items[2].price from the tree. Returns the path and the value as text, or null if there is no such value.
    static string? RemoveValue(JsonNode tree, string path)
    {
        if (PathSteps().Matches(path).Select(step => step.Groups["name"].Value).ToArray() is not [.. var way, var last])
            return null;
        JsonNode? owner = tree,
            value;
        foreach (string step in way)
            owner = owner is JsonArray list ? list[int.Parse(step)] : owner?[step];
        if (owner is JsonArray items)
        {
            value = items[int.Parse(last)];
            items.RemoveAt(int.Parse(last));
        }
        else
        {
            value = owner?[last];
            if (owner is not JsonObject fields || !fields.Remove(last))
                return null;
        }
        return $"{path[1..].TrimStart('.')}: {value?.ToJsonString() ?? "null"}";
    }

    sealed class ColourConverter : JsonConverter<SKColor>
    {
        public override SKColor Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.String && SKColor.TryParse(reader.GetString(), out var colour) ? colour : throw new JsonException();

        public override void Write(Utf8JsonWriter writer, SKColor colour, JsonSerializerOptions options) => writer.WriteStringValue(colour.ToString());
    }

    [GeneratedRegex(@"\.(?<name>[^.\[]+)|\['(?<name>.+?)'\]|\[(?<name>\d+)\]")]
    private static partial Regex PathSteps();
}
