using System.Numerics;
using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Hopreel.Engine.Storage;

/// <summary>
/// JSON by field name. Public fields are stored in the order they are declared, properties are not; enumerations are
/// numbers; a missing text is written as "". Reading runs the constructor first, then present fields overwrite what it
/// set; unknown ones are skipped, and so is a null.
/// <para><see cref="JsonIgnoreAttribute"/> leaves a field out, <see cref="JsonIncludeAttribute"/> takes a private one in.
/// A type that needs a step before storing or after reading implements <see cref="IJsonOnSerializing"/> or
/// <see cref="IJsonOnDeserialized"/>.</para>
/// </summary>
public static class FieldJson
{
    static readonly JsonSerializerOptions compact = CreateOptions(indented: false), indented = CreateOptions(indented: true);

    // The object that the next one created on this thread is to be, when one is overwritten.
    [ThreadStatic] static object? target;

    public static string Write<T>(T value, bool pretty = false) => JsonSerializer.Serialize(value, pretty ? indented : compact);

    public static byte[] WriteBytes<T>(T value) => JsonSerializer.SerializeToUtf8Bytes(value, compact);

    /// <summary>Fails with a <see cref="JsonException"/> when the text is not such a value.</summary>
    public static T Read<T>(string json) => JsonSerializer.Deserialize<T>(json, compact) ?? throw Nothing<T>();

    /// <inheritdoc cref="Read{T}(string)"/>
    public static T Read<T>(ReadOnlySpan<byte> utf8) => JsonSerializer.Deserialize<T>(utf8, compact) ?? throw Nothing<T>();

    public static object Read(string json, Type type) => JsonSerializer.Deserialize(json, type, compact) ?? throw Nothing<object>();

    /// <summary>Sets the fields that the text has; the others keep their values.</summary>
    public static void Overwrite(string json, object instance)
    {
        target = instance;
        try { JsonSerializer.Deserialize(json, instance.GetType(), compact); }
        finally { target = null; }
    }

    static JsonException Nothing<T>() => new($"no {typeof(T).Name} in the text");

    static JsonSerializerOptions CreateOptions(bool indented) => new()
    {
        IncludeFields = true,
        WriteIndented = indented,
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

        for (int i = type.Properties.Count - 1; i >= 0; i--)
        {
            var member = type.Properties[i];
            if (member.AttributeProvider is PropertyInfo property && !property.IsDefined(typeof(JsonIncludeAttribute))) type.Properties.RemoveAt(i);
            else if (type.Type == typeof(Vector2) || type.Type == typeof(Vector3)) member.Name = member.Name.ToLowerInvariant();
            else if (!member.PropertyType.IsValueType) TreatNulls(member);
        }

        if (type.CreateObject is { } create) type.CreateObject = () => Take(type.Type) ?? create();
    }

    static void TreatNulls(JsonPropertyInfo member)
    {
        if (member.Set is { } set) member.Set = (instance, value) => { if (value != null) set(instance, value); };
        if (member.PropertyType == typeof(string) && member.Get is { } get) member.Get = instance => get(instance) ?? "";
    }

    static object? Take(Type type)
    {
        if (target?.GetType() != type) return null;
        var taken = target;
        target = null;
        return taken;
    }
}
