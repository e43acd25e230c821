using System.Text.Encodings.Web;
using System.Text.Json;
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

    // The latest save that was seen. When the game ends, the save is removed before the windows close, and closing them is still reported.
    static readonly PerRun<(UserData User, ProgressData Progress)?> lastSave = new(() => null);

    /// <summary>The game server keeps only one event with the same ID for each player.</summary>
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>The event's name in the game server's database. A record that gets a new name must return the old one here.</summary>
    public virtual string Event => JsonNamingPolicy.SnakeCaseLower.ConvertName(GetType().Name);

    /// <summary>In the player's time zone.</summary>
    public DateTimeOffset Time { get; } = App.Clock.WallClock;

    /// <summary>The number of times that the player has started the game, and the seconds since the latest start.</summary>
    public int Visit { get; } = Save?.User.loginCount ?? 0;

    /// <inheritdoc cref="Visit"/>
    public int Second { get; } = (int)App.Clock.RealNow;

    /// <summary>The names of the open windows, topmost first.</summary>
    public string Windows { get; } = UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "";

    public int Level { get; } = Save?.Progress.HighestLevel ?? 0;

    public int Coins { get; } = Save?.Progress.Coins ?? 0;

    public int Carrots { get; } = Save?.Progress.Carrots ?? 0;

    static (UserData User, ProgressData Progress)? Save =>
        StorageController.HasSave ? lastSave.Value = (StorageController.User, StorageController.Progress) : lastSave.Value;

    internal byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, GetType(), json);
}
