using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IEnumerable<(string Name, object? Value)>;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Something that happened. Each kind of event is a class in AnalyticsEvents.cs, with its name and its parameters. A parameter whose value is null is left out.
/// </summary>
public abstract class AnalyticsEvent(string name, Parameters parameters)
{
    /// <summary>What the player has bet and won at all slot machines since their first start. Supplied by the slot machine's feature.</summary>
    public static readonly Supplied<Func<SSlotMachine>> MachineTotals = new(fallback: () => default);

    /// <summary>The game server keeps only one event with the same ID for each player.</summary>
    public string Id { get; init; } = Guid.NewGuid().ToString();

    /// <summary>Returns the body of the request that reports the event. The type of a parameter decides in which of the three texts it is sent.</summary>
    public override string ToString()
    {
        StringBuilder texts = new(),
            numbers = new(),
            fractions = new();
        foreach (var (key, value) in parameters.Concat(Everywhere).DistinctBy(static parameter => parameter.Name))
        {
            if (value == null)
                continue;
            var list =
                value is string or Enum ? texts
                : value is float or double ? fractions
                : numbers;
            list.Append(list.Length == 0 ? "" : ",").Append(CultureInfo.InvariantCulture, $"{key}:{(value is bool isSet ? Convert.ToInt32(isSet) : value)}");
        }
        return JsonSerializer.Serialize(new Request(name, $"{texts}", $"{numbers}", $"{fractions}", BundleVersion, Id));
    }

    /// <summary>Returns the body of a request as a line of text for the <see cref="Journal"/>. It is encrypted, as the save is.</summary>
    internal static byte[] Encode(string request) => Encoding.ASCII.GetBytes(StringCipher.Encrypt(request, StringCipher.FilePassPhrase));

    /// <summary>
    /// Returns the request in a line of the <see cref="Journal"/>. Null if an earlier build has written the line in another form, or if it is corrupt: after a
    /// power loss, it may contain anything.
    /// </summary>
    internal static JsonObject? Decode(byte[] line)
    {
        try
        {
            var request = JsonNode.Parse(StringCipher.Decrypt(Encoding.UTF8.GetString(line), StringCipher.FilePassPhrase)) as JsonObject;
            return request?["eventname"] == null ? null : request;
        }
        catch (Exception e) when (e is JsonException or FormatException or CryptographicException or DecoderFallbackException)
        {
            return null;
        }
    }

    /// <summary>A parameter that is one of <see cref="AnalyticsController.MoreFigures"/>. Left out if no feature supplies it.</summary>
    protected static (string Name, object? Value) Figure(string name) => (name, AnalyticsController.MoreFigures[name]?.Invoke());

    /// <summary>Adds something to the names of all these parameters.</summary>
    protected static Parameters Named(string before, Parameters parameters, string after = "") =>
        parameters.Select(parameter => ($"{before}{parameter.Name}{after}", parameter.Value));

    // What all events report in addition, unless they have a parameter of that name, because tools/play.sql needs it. There is no save when the game begins,
    // nor when its last windows close.
    static Parameters Everywhere => [("timelocal", LocalTime), ("ui_id", Windows), .. StorageController.HasSave ? Player : []];
    static Parameters Player => [("days", History.GetDaysFromFirstLaunch()), ("login", StorageController.User.loginCount), ("level_id", Level)];

    // What several events report.
    protected static string LocalTime => App.Clock.WallClock.ToString("yyyyMMdd_HH-mm-ss", CultureInfo.InvariantCulture);
    protected static string Scene => App.Scenes.Active;
    protected static string Windows => UIMainController.HasInstance ? UIMainController.Instance.GetAllActiveWindowNameId() : "";
    protected static string GameVersion => AppUtils.GetGameVersion();
    protected static int BundleVersion => Settings.MajorBundleVersionInt;
    protected static Parameters Build =>
        [("build_version", AppUtils.GetAppVersion()), ("environment", Settings.environment), ("major_bundle_version", Settings.majorBundleVersion)];
    protected static LanguageCode GameLanguage => Language.CurrentLanguage();
    static GeneralSettings Settings => ResourceManager.GetGeneralSettings();

    protected static string UserTag => AppUtils.GetUserTag();
    protected static ProgressData Progress => StorageController.Progress;
    protected static int Level => Progress.HighestLevel;

    // Operators' reports know two levels, which have always been equal.
    protected static Parameters Levels => [("level_id", Level), ("level_mat_id", Level)];

    protected static int Lives => GameController.Instance.GetHearts();
    protected static bool IsDepositor => History.IsDepositor();
    protected static Parameters Visits =>
        [
            ("days", History.GetDaysFromFirstLaunch()),
            ("login", StorageController.User.loginCount),
            ("wakeup", StorageController.User.wakeupCount),
            ("MoneySpent", History.GetTotalMoneySpentCeil()),
            ("daysNoiAP", History.GetDaysWithoutPurchase()),
        ];
    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    // What the player has bet and won at all slot machines, since their first start and since the latest one.
    protected static SSlotMachine Ever => MachineTotals.Value();
    protected static SSlotMachine Session => StorageController.Part<SlotsDataCurrentSession>().slotMachine;

    /// <summary>The player's situation when they click a button or watch an act (a short show in place of an ad).</summary>
    protected static Parameters Situation =>
        [
            ("timelocal", LocalTime),
            ("appLastLoginVer", AppUtils.GetAppVersion()),
            ("bundle_ver", BundleVersion),
            .. Visits,
            ("cs_ma_wakeup", Session.machWakeupCount),
            .. Named("cs_", Results(Session)),
            .. Named("lt_", Results(Ever)),
            Figure("rew_today"),
            Figure("il_today"),
        ];

    static Parameters Results(SSlotMachine of) => [("RTP", of.rtp), ("Spin", of.spin), ("CoinsBet", of.carrotsBet), ("CoinsSpin", of.coinsSpin)];

    protected static Parameters CarrotsGiven(SSlotMachine of) =>
        [("carrotsGift", of.carrotsGift), ("carrotsLevel", of.carrotsLevel), ("carrotsiAA", of.carrotsiAA)];

    protected static Parameters LinesOfThree(SSlotMachine of) =>
        [("X3heart", of.heartx3), ("X3energy", of.energyx3), ("X3raid", of.raidx3), ("X3attack", of.attackx3), ("X3defense", of.defensex3)];

    protected static Parameters LivesForFriends(int selected, int friends) =>
        [.. Levels, .. Named("currency", Currencies), ("is_depositor", IsDepositor), ("selected", selected), ("friends", friends)];

    protected static Parameters InShop(ShopVisit visit) =>
        [
            // Operators' reports know two names for the same: the player lacked coins for the wheel.
            ("BtnGolds", visit.Scene == ShopVisit.Wheel),
            ("BtnGoToShop", visit.Scene == ShopVisit.Wheel),
            ("UIShopOpenTime", (int)(App.Clock.RealNow - visit.OpenedAt ?? 0)),
            ("ShopMoreBtn", visit.HasAskedForMore),
        ];

    /// <summary>The amount of each currency. Its name is the number of the currency plus 1.</summary>
    protected static Parameters Each(Func<SoftCurrencyType, int> count) =>
        Enum.GetValues<SoftCurrencyType>().Select(type => ($"{(int)type + 1}", (object?)count(type)));

    protected static Parameters Currencies => Each(Progress.GetCurrency);

    protected static Parameters Boosters => GameController.Instance.GetBoosters().Select(booster => ($"{booster.Key}", (object?)booster.Value));

    protected static string TwoDecimals(float number) => number.ToString("0.00", CultureInfo.InvariantCulture);

    // The game server expects these names.
    readonly record struct Request(string eventname, string stringmap, string longmap, string doublemap, int bundleversion, string id);
}
