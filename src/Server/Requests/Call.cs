using System.Text.Json;

namespace Hopreel.Server.Requests;

/// <summary>A request as its handler sees it: who sent it, when and from where, and what its body says.</summary>
/// <param name="BaseAddress">The server's address as the caller knows it.</param>
/// <param name="Now">The server's time. It does not change while the request is handled.</param>
/// <param name="Player">The tag of the player who sent the request, or "" if the path needs no login.</param>
sealed record Call(Store Store, Uri BaseAddress, DateTimeOffset Now, string Player, JsonElement Body)
{
    public const int SecondsPerDay = 86400;

    const int MaxTextLength = 2000,
        MaxNameLength = 40,
        MaxListLength = 1000;

    /// <summary>
    /// A hash of the address that the request comes from. It is the same for all clients that share an address, and "" for clients on the server's computer.
    /// </summary>
    public required string AddressHash { get; init; }

    /// <summary>Lists that the server computes for many players at once.</summary>
    public required SharedLists Lists { get; init; }

    /// <summary>Counts more new players from the caller's address. False if too many have come from there. With 0, only tells whether another one may come.</summary>
    public required Func<int, bool> AllowNewPlayers { get; init; }

    /// <summary>
    /// Counts one more try of a social-network identity from the caller's address, unless the argument says that it belongs to somebody. False if there were too
    /// many.
    /// </summary>
    public required Func<bool, bool> AllowIdentityAttempt { get; init; }

    /// <summary>Counts one more analytics event from the caller's address. False if there were too many.</summary>
    public required Func<bool> AllowEvent { get; init; }

    /// <summary>The analytics events of at most this many players are stored.</summary>
    public required int MaxPlayersWithEvents { get; init; }

    /// <summary>The secret with which the social network signs payments, or "" if no payments are accepted.</summary>
    public required string PaymentSecret { get; init; }

    /// <summary>The address of the product pages. Null if they are on this server.</summary>
    public required Uri? ShopAddress { get; init; }

    /// <summary>The address at which the request arrived. Unlike <see cref="BaseAddress"/>, the caller cannot choose it.</summary>
    public required Uri LocalAddress { get; init; }

    /// <summary>Receives messages for the operator, one line each.</summary>
    public required Action<string> Log { get; init; }

    /// <summary><see cref="Now"/> in seconds since 1970, UTC.</summary>
    public long UnixSeconds => Now.ToUnixTimeSeconds();

    /// <summary><see cref="Now"/> in milliseconds since 1970, UTC.</summary>
    public long UnixMilliseconds => Now.ToUnixTimeMilliseconds();

    /// <summary>Days since 1970, UTC. Most daily limits start anew when this changes.</summary>
    public long UnixDay => UnixSeconds / SecondsPerDay;

    public JsonElement? Field(string name) => Body.TryGetProperty(name, out var value) && value.ValueKind != JsonValueKind.Null ? value : null;

    /// <summary>The text in a field of the body, or "" if there is none. Refuses the request if the text is longer than allowed.</summary>
    public string Text(string name, int maxLength = MaxTextLength) => Field(name) is { } value ? Text(value, name, maxLength) : "";

    /// <summary>A text that other players see as a name, without control characters such as line breaks.</summary>
    public string Name(string name) => string.Concat(Text(name, MaxNameLength).Where(static letter => !char.IsControl(letter))).Trim();

    /// <summary>The whole number in a field of the body, or 0 if there is none. Refuses the request if the number is negative or too large.</summary>
    public long Number(string name, long max = long.MaxValue) => Field(name) is { } value ? Number(value, name, max) : 0;

    public bool Flag(string name) => Field(name) is { ValueKind: JsonValueKind.True };

    public List<string> Texts(string name) => [.. Items(name).Select(item => Text(item, name, MaxTextLength))];

    public List<long> Numbers(string name) => [.. Items(name).Select(item => Number(item, name, long.MaxValue))];

    /// <summary>Returns the same request, but with the object in this field as its body.</summary>
    public Call Within(string name) => Field(name) is { } value ? Within(value, name) : throw new Refusal($"{name} must be an object");

    /// <summary>Returns the same request once for each object in this list, with that object as its body.</summary>
    public IEnumerable<Call> Objects(string name) => Items(name).Select(item => Within(item, name));

    IEnumerable<JsonElement> Items(string name) =>
        Field(name) is { ValueKind: JsonValueKind.Array } list && list.GetArrayLength() <= MaxListLength
            ? list.EnumerateArray()
            : throw new Refusal($"{name} must be a list of at most {MaxListLength}");

    Call Within(JsonElement value, string name) =>
        value.ValueKind == JsonValueKind.Object ? this with { Body = value } : throw new Refusal($"{name} must be an object");

    static string Text(JsonElement value, string name, int maxLength) =>
        value.ValueKind == JsonValueKind.String && value.GetString() is { } text && text.Length <= maxLength
            ? text
            : throw new Refusal($"{name} must be a text of at most {maxLength} characters");

    static long Number(JsonElement value, string name, long max) =>
        value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out long number) && number >= 0 && number <= max
            ? number
            : throw new Refusal($"{name} must be a whole number from 0 to {max}");
}
