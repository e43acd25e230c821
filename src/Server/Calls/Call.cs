using System.Text.Json;

namespace Hopreel.Server.Calls;

/// <summary>What somebody asks for: who it is, as far as the path needs to know, and what the body says.</summary>
/// <param name="Base">How the caller reaches the server.</param>
/// <param name="Now">By the server's own clock, and the same moment for all that the call does.</param>
sealed record Call(Store Store, Uri Base, DateTimeOffset Now, string Player, JsonElement Body)
{
    public const int SecondsADay = 86400;

    const int LongestText = 2000, LongestList = 1000;

    /// <summary>Where it comes from: the same for all who share an address, and "" for this computer.</summary>
    public required string Household { get; init; }

    /// <summary>Whether the server takes one more new player from there.</summary>
    public required Func<bool> MayBringNewPlayer { get; init; }

    /// <summary>Whether one more name of the social network may be tried from there.</summary>
    public required Func<bool> MayTryName { get; init; }

    /// <summary>Whether so many more events from there are kept.</summary>
    public required Func<int, bool> MayReport { get; init; }

    /// <summary>What the social network signs payments with, or "" where nobody can pay.</summary>
    public required string PaymentSecret { get; init; }

    /// <summary>Where the pages of what is sold there are, if the server's owner has said so.</summary>
    public required Uri? Shop { get; init; }

    /// <summary>Where the call arrived, whatever the caller says of that.</summary>
    public required Uri Address { get; init; }

    /// <summary>The same moment since 1970, as the records keep it.</summary>
    public long Second => Now.ToUnixTimeSeconds();

    /// <inheritdoc cref="Second"/>
    public long Millisecond => Now.ToUnixTimeMilliseconds();

    /// <summary>Which day it is, since 1970: what may happen once a day may happen again with the next.</summary>
    public long Day => Second / SecondsADay;

    public JsonElement? Field(string name) => Body.TryGetProperty(name, out var value) && value.ValueKind != JsonValueKind.Null ? value : null;

    /// <summary>Empty if the body does not say.</summary>
    public string Text(string name, int longest = LongestText) => Field(name) is { } value ? Text(value, name, longest) : "";

    /// <summary>What others read as a name: a single line, whatever was sent.</summary>
    public string Name(string name, int longest) => string.Concat(Text(name, longest).Where(static letter => !char.IsControl(letter))).Trim();

    /// <summary>0 if the body does not say.</summary>
    public long Number(string name, long most = long.MaxValue) => Field(name) is { } value ? Number(value, name, most) : 0;

    public bool Flag(string name) => Field(name) is { ValueKind: JsonValueKind.True };

    public List<string> Texts(string name) => [.. Items(name).Select(item => Text(item, name, LongestText))];

    public List<long> Numbers(string name) => [.. Items(name).Select(item => Number(item, name, long.MaxValue))];

    /// <summary>The same call, seen from an object in its body.</summary>
    public Call Within(string name) => Field(name) is { } value ? Within(value, name) : throw new Refusal($"{name} must be an object");

    /// <summary>The same call, seen from each object of a list.</summary>
    public IEnumerable<Call> Objects(string name) => Items(name).Select(item => Within(item, name));

    IEnumerable<JsonElement> Items(string name) => Field(name) is { ValueKind: JsonValueKind.Array } list && list.GetArrayLength() <= LongestList
        ? list.EnumerateArray()
        : throw new Refusal($"{name} must be a list of at most {LongestList}");

    Call Within(JsonElement value, string name) =>
        value.ValueKind == JsonValueKind.Object ? this with { Body = value } : throw new Refusal($"{name} must be an object");

    static string Text(JsonElement value, string name, int longest) =>
        value.ValueKind == JsonValueKind.String && value.GetString() is { } text && text.Length <= longest
            ? text
            : throw new Refusal($"{name} must be a text of at most {longest} characters");

    static long Number(JsonElement value, string name, long most) =>
        value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out long number) && number >= 0 && number <= most
            ? number
            : throw new Refusal($"{name} must be a whole number from 0 to {most}");
}
