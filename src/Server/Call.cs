using System.Text.Json;

namespace Hopreel.Server;

/// <summary>What somebody asks for: who it is, as far as the path needs to know, and what the body says.</summary>
sealed record Call(Store Store, string Player, JsonElement Body)
{
    const int LongestText = 2000;

    public JsonElement? Field(string name) => Body.TryGetProperty(name, out var value) && value.ValueKind != JsonValueKind.Null ? value : null;

    /// <summary>Empty if the body does not say.</summary>
    public string Text(string name, int longest = LongestText) => Field(name) switch
    {
        null => "",
        { ValueKind: JsonValueKind.String } value when value.GetString() is { } text && text.Length <= longest => text,
        _ => throw new Refusal($"{name} must be a text of at most {longest} characters"),
    };

    /// <summary>0 if the body does not say.</summary>
    public long Number(string name) => Field(name) switch
    {
        null => 0,
        { ValueKind: JsonValueKind.Number } value when value.TryGetInt64(out long number) => number,
        _ => throw new Refusal($"{name} must be a whole number"),
    };
}
