using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Something that happened, and how it stood with the player then. Each kind is a record in AnalyticsEvents.cs, whose names
/// become small letters: <c>CoinsSpent(Amount: 5)</c> is <c>"event": "coins_spent", "amount": 5</c>.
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

    // As the game ends, the save goes before the windows do.
    static readonly PerRun<(UserData User, ProgressData Progress)?> lastSave = new(() => null);

    /// <summary>The game server keeps one event of each.</summary>
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>The game server's records know it by this name, so whatever is called anew keeps the old one.</summary>
    public virtual string Event => JsonNamingPolicy.SnakeCaseLower.ConvertName(GetType().Name);

    /// <summary>With the player's distance from UTC.</summary>
    public DateTimeOffset Time { get; } = App.Clock.WallClock;

    /// <summary>Which start of the game it is since the player began, and the seconds since then.</summary>
    public int Visit { get; } = Save?.User.loginCount ?? 0;

    /// <inheritdoc cref="Visit"/>
    public int Second { get; } = (int)App.Clock.RealNow;

    /// <summary>The open windows, topmost first.</summary>
    public string Windows { get; } = UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "";

    public int Level { get; } = Save?.Progress.HighestLevel ?? 0;

    public int Coins { get; } = Save?.Progress.Coins ?? 0;

    public int Carrots { get; } = Save?.Progress.Carrots ?? 0;

    static (UserData User, ProgressData Progress)? Save =>
        StorageController.HasSave ? lastSave.Value = (StorageController.User, StorageController.Progress) : lastSave.Value;

    internal byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, GetType(), json);
}
