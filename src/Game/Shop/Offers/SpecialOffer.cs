using System.Text.Json;
using System.Text.Json.Serialization;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>An offer of the game server, which may be limited to some players or to a period. src/Server/offers.json explains the fields.</summary>
public sealed class SpecialOffer
{
    const int DaysOfWeek = 7;

    /// <summary>Further conditions for all offers of a place, added by other features. Clans and the season pass add theirs.</summary>
    public static readonly SuppliedPerKey<SpecialOfferLocation, Func<bool>> Conditions = new();

    /// <summary>
    /// For each place: returns the seconds until the goods that are offered there become useless. Other features add these functions. For example, the
    /// season pass's golden ticket is useless after the end of the season.
    /// </summary>
    public static readonly SuppliedPerKey<SpecialOfferLocation, Func<int>> SecondsUntilUseless = new();

    [JsonPropertyName("id")]
    public string Id = "";

    [JsonPropertyName("asset")]
    public string AssetName = "";

    [JsonPropertyName("location")]
    public SpecialOfferLocation Location;

    [JsonPropertyName("percent")]
    public int Percent;

    [JsonPropertyName("priority")]
    public int Priority;

    /// <summary>Version of the offer. It is increased when the same offer is made again, so that players can buy it once more.</summary>
    [JsonPropertyName("reset")]
    public int OfferVersion;

    [JsonPropertyName("lvl")]
    public int MinLevel;

    [JsonPropertyName("lvlmax")]
    public int MaxLevel;

    [JsonPropertyName("regday")]
    public int DaysAfterFirstLaunchMin;

    [JsonPropertyName("regdaymax")]
    public int DaysAfterFirstLaunchMax;

    [JsonPropertyName("mdwp")]
    public int DaysWithoutPurchase;

    [JsonPropertyName("dwpfl")]
    public int DaysWithoutPurchaseFromLaunch;

    [JsonPropertyName("wastedMoney")]
    public int MinWastedMoney;

    [JsonPropertyName("wastedMoneyTo")]
    public int MaxWastedMoney;

    [JsonPropertyName("purchasedOffer")]
    public string PurchasedOffer = "";

    [JsonPropertyName("autoCycleStart")]
    public int AutoCycleStart;

    [JsonPropertyName("autoCycleLast")]
    public int AutoCycleLast;

    [JsonInclude]
    string type = "",
        purchase = "";

    [JsonInclude]
    JsonElement start = default,
        end = default;

    [JsonInclude]
    List<string> segments = [];

    [JsonInclude]
    List<StoreSpecialOfferMiniPack> group = [];
    IReadOnlyList<OfferSegment> linkedSegments = [];

    /// <summary>What the offer sells: one pack, or several.</summary>
    [JsonIgnore]
    public IReadOnlyList<SpecialOfferMiniPack> Packs { get; private set; } = [];

    /// <summary>Whether each player can buy each pack only once.</summary>
    public bool SellsOnce => purchase == "one-time" || group.Count > 0;

    /// <summary>Seconds until the offer ends; 0 if it has ended. Null if it has no end.</summary>
    public int? SecondsLeft
    {
        get
        {
            long left = long.MaxValue;
            if (ParseSeconds(end) is > 0 and var endTime)
                left = endTime - GameServerTimer.GetServerTime();
            else if (AutoCycleStart > 0 && AutoCycleLast > 0)
                left = SecondsLeftThisWeek();
            // Adds one day, because the last day is included.
            if (DaysAfterFirstLaunchMax > 0)
                left = Math.Min(left, (DaysAfterFirstLaunchMax + 1L) * DateTimeUtils.SECONDS_IN_DAY - History.GetSecondsFromFirstLaunch());
            if (Location == SpecialOfferLocation.TravelDeal)
                left = Math.Min(left, History.TDEndTime - DateTimeUtils.GetCurrentTime());
            return left == long.MaxValue ? null : (int)Math.Clamp(left, 0, int.MaxValue);
        }
    }

    /// <summary>Whether the player can get the offer now.</summary>
    public bool IsAvailable =>
        SecondsLeft != 0
        && GameServerTimer.GetServerTime() >= ParseSeconds(start)
        && IsForPlayer()
        && Packs.All(pack => pack.IsInitialized)
        && !Packs.All(pack => pack.IsSoldOut);

    /// <summary>Whether the player can pay for any pack of the offer now. An offer opens by itself only if this is true.</summary>
    public bool IsPayable => Packs.Any(pack => pack is { IsSoldOut: false, IsPayable: true });

    /// <summary>Whether the player can pay for any pack of the offer now, or will be able to before the offer ends.</summary>
    public bool IsPayableInTime => Packs.Any(pack => !pack.IsSoldOut && pack.CanPayIn(DaysLeft));

    /// <summary>
    /// How many days begin, in the player's local time, before the offer ends or its goods become useless. Each of them brings more pocket money (the play
    /// money of the built-in store). <see cref="int.MaxValue"/> if there is no end.
    /// </summary>
    public int DaysLeft
    {
        get
        {
            int left = Math.Min(SecondsLeft ?? int.MaxValue, SecondsUntilUseless[Location]?.Invoke() ?? int.MaxValue);
            long today = DateTimeUtils.GetCurrentLocalTime() % DateTimeUtils.SECONDS_IN_DAY;
            return left == int.MaxValue ? left : (int)((today + left - 1) / DateTimeUtils.SECONDS_IN_DAY);
        }
    }

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Parses an offer. Throws a <see cref="JsonException"/> if this build cannot read it.</summary>
    public static SpecialOffer Read(JsonElement json, IEnumerable<OfferSegment> segments)
    {
        string text = json.GetRawText();
        var offer = FieldJson.Read<SpecialOffer>(text);
        if (offer.Id == "")
            throw new JsonException("an offer has no id");
        // Reads the pack from the JSON of the offer itself if there is only one pack, because the fields of both are then in the same object.
        offer.Packs = offer.type.ToLowerInvariant() switch
        {
            "" => throw new JsonException($"offer {offer.Id} has no type"),
            // Packs in a group always cost money.
            "group" => [.. offer.group.Where(pack => pack.ProductKey != "")],
            "coins" => [FieldJson.Read<GameSpecialOfferMiniPack>(text)],
            _ => [FieldJson.Read<StoreSpecialOfferMiniPack>(text)],
        };
        foreach (var pack in offer.Packs)
            pack.Offer = offer;
        offer.linkedSegments = [.. segments.Where(segment => offer.segments.Contains(segment.Id))];
        return offer;
    }

    bool IsForPlayer()
    {
        var history = History;
        int level = GameController.Instance.HighestLevel,
            spent = history.GetTotalMoneySpentCeil();
        int days = history.GetDaysFromFirstLaunch(),
            withoutPurchase = history.GetDaysWithoutPurchase();
        return level > MinLevel
            && (MaxLevel <= MinLevel || level <= MaxLevel)
            && spent >= MinWastedMoney
            && (MaxWastedMoney <= 0 || spent <= MaxWastedMoney)
            && days >= DaysAfterFirstLaunchMin
            && withoutPurchase >= DaysWithoutPurchase
            && (DaysWithoutPurchaseFromLaunch <= 0 || (!history.IsDepositor() && withoutPurchase >= DaysWithoutPurchaseFromLaunch))
            && (PurchasedOffer == "" || HasBoughtPrerequisite())
            && (segments.Count == 0 || linkedSegments.Any(segment => segment.Includes(history)))
            && Conditions[Location]?.Invoke() != false;
    }

    // A purchase of an earlier version does not count: if the first offer is made again, the player has to buy it again.
    bool HasBoughtPrerequisite() =>
        IapController.Instance.ProductsStorage.GetItemByProductKey(PurchasedOffer) is { } product
        && History.IsProductPurchased(product.Key, product.OfferVersion);

    // Returns the seconds until the offer ends this week; 0 if it is not running. Days begin at the player's local midnight. Sunday can be given as
    // 0 or as 7.
    int SecondsLeftThisWeek()
    {
        int now = DateTimeUtils.GetCurrentLocalTime();
        int day = ((int)DateTimeUtils.UnixTimeToDateTime(now).DayOfWeek - AutoCycleStart % DaysOfWeek + DaysOfWeek) % DaysOfWeek;
        return Math.Max(0, (AutoCycleLast - day) * DateTimeUtils.SECONDS_IN_DAY - now % DateTimeUtils.SECONDS_IN_DAY);
    }

    // Converts a time to seconds. The JSON contains it in milliseconds, as a number or as text. Returns 0 if no time is given.
    static long ParseSeconds(JsonElement time) => long.TryParse(time.ToString(), out long milliseconds) ? milliseconds / 1000 : 0;
}
