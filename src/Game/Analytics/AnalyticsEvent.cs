using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Something that happened, and how far the player was then. Each kind is a record of a line or two in AnalyticsEvents.cs;
/// the game server reads its names in small letters: <c>CoinsSpent(Amount: 5)</c> is <c>"event": "coins_spent", "amount": 5</c>.
/// </summary>
public abstract record AnalyticsEvent
{
    static readonly JsonSerializerOptions json = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };

    /// <summary>By which the server knows what it already has.</summary>
    public Guid Id { get; } = Guid.NewGuid();

    public string Event => json.PropertyNamingPolicy!.ConvertName(GetType().Name);

    /// <summary>With the player's distance from UTC.</summary>
    public DateTimeOffset Time { get; } = App.Clock.WallClock;

    /// <summary>How often he had started the game.</summary>
    public int Visit { get; } = StorageController.HasSave ? StorageController.User.loginCount : 0;

    public int PlayerLevel { get; } = GameController.Progress?.MaxMatch3Level ?? 0;

    public int PlayerCoins { get; } = GameController.Progress?.Coins ?? 0;

    public int PlayerCarrots { get; } = GameController.Progress?.Carrots ?? 0;

    internal byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, GetType(), json);
}
