using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Something that happened, with the player's situation at that time. Each kind of event is a record in AnalyticsEvents.cs. Its names are stored in
/// snake case: <c>CoinsSpent(Amount: 5)</c> becomes <c>"event": "coins_spent", "amount": 5</c>.
/// </summary>
public abstract record AnalyticsEvent
{
    static readonly JsonSerializerOptions json = new()
    {
        IncludeFields = true,
        PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Converters = { new JsonStringEnumConverter() },
    };

    // The latest save. It is kept here because windows that close at the end of the game still report events, when the save is already unloaded.
    static readonly PerRun<(UserData User, ProgressData Progress)?> lastSave = new(() => null);

    /// <summary>The game server keeps only one event with the same ID for each player.</summary>
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>The event's name in the game server's database. A record that gets a new name must return the old one here.</summary>
    public virtual string Event => JsonNamingPolicy.SnakeCaseLower.ConvertName(GetType().Name);

    /// <summary>When the event happened, in the player's time zone.</summary>
    public DateTimeOffset Time { get; } = App.Clock.WallClock;

    /// <summary>How many times the player has started the game.</summary>
    public int Visit { get; } = Save?.User.loginCount ?? 0;

    /// <summary>Seconds since the latest start of the game, without the time for which it was minimised.</summary>
    public int Second { get; } = (int)App.Clock.RealNow;

    /// <summary>The names of the open windows, topmost first.</summary>
    public string Windows { get; } = UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "";

    public int Level { get; } = Save?.Progress.HighestLevel ?? 0;

    public int Coins { get; } = Save?.Progress.Coins ?? 0;

    public int Carrots { get; } = Save?.Progress.Carrots ?? 0;

    static (UserData User, ProgressData Progress)? Save =>
        StorageController.HasSave ? lastSave.Value = (StorageController.User, StorageController.Progress) : lastSave.Value;

    /// <summary>Returns the event as a line of text for the <see cref="Journal"/>. It is encrypted, as the save is.</summary>
    internal byte[] Encode() => Encoding.ASCII.GetBytes(StringCipher.Encrypt(JsonSerializer.Serialize(this, GetType(), json), StringCipher.FilePassPhrase));

    /// <summary>Returns the event in a line of the <see cref="Journal"/>. Null if the line is corrupt: after a power loss, it may contain anything.</summary>
    internal static JsonObject? Decode(byte[] line)
    {
        try
        {
            string text = Encoding.UTF8.GetString(line);
            // Earlier builds did not encrypt the events.
            return JsonNode.Parse(text.StartsWith('{') ? text : StringCipher.Decrypt(text, StringCipher.FilePassPhrase)) as JsonObject;
        }
        catch (Exception e) when (e is JsonException or FormatException or CryptographicException or DecoderFallbackException)
        {
            return null;
        }
    }
}
