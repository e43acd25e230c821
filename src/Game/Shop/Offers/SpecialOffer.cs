using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>What the game server offers to some players, or for some time. src/Server/offers.json says what its fields mean.</summary>
public sealed class SpecialOffer
{
    const int DaysOfWeek = 7;

    /// <summary>What has to be so before the offers of a place are there, beside what the list says. Clans and the season pass bring theirs.</summary>
    public static readonly BroughtFor<SpecialOfferLocation, Func<bool>> Conditions = new();

    /// <summary>Seconds until what the offers of a place sell is of no more use. The season pass and the treasure hunt bring theirs.</summary>
    public static readonly BroughtFor<SpecialOfferLocation, Func<int>> Seasons = new();

    [JsonPropertyName("id")] public string Id = "";
    [JsonPropertyName("asset")] public string AssetName = "";
    [JsonPropertyName("location")] public SpecialOfferLocation Location;
    [JsonPropertyName("percent")] public int Percent;
    [JsonPropertyName("priority")] public int Priority;

    /// <summary>The same offer made again has a higher one.</summary>
    [JsonPropertyName("reset")] public int OfferVersion;

    [JsonPropertyName("lvl")] public int MinLevel;
    [JsonPropertyName("lvlmax")] public int MaxLevel;
    [JsonPropertyName("regday")] public int DaysAfterFirstLaunchMin;
    [JsonPropertyName("regdaymax")] public int DaysAfterFirstLaunchMax;
    [JsonPropertyName("mdwp")] public int DaysWithoutPurchase;
    [JsonPropertyName("dwpfl")] public int DaysWithoutPurchaseFromLaunch;
    [JsonPropertyName("wastedMoney")] public int MinWastedMoney;
    [JsonPropertyName("wastedMoneyTo")] public int MaxWastedMoney;
    [JsonPropertyName("purchasedOffer")] public string PurchasedOffer = "";
    [JsonPropertyName("autoCycleStart")] public int AutoCycleStart;
    [JsonPropertyName("autoCycleLast")] public int AutoCycleLast;

    [JsonInclude] string type = "", purchase = "";
    [JsonInclude] JsonElement start = default, end = default;
    [JsonInclude] List<string> segments = [];
    [JsonInclude] List<StoreSpecialOfferMiniPack> group = [];
    IReadOnlyList<OfferSegment> linkedSegments = [];

    /// <summary>What can be bought there: one pack, or those of a group.</summary>
    [JsonIgnore] public IReadOnlyList<SpecialOfferMiniPack> Packs { get; private set; } = [];

    /// <summary>Nobody gets a pack of it twice.</summary>
    public bool SellsOnce => purchase == "one-time" || group.Count > 0;

    /// <summary>Until it ends; null when it stays.</summary>
    public int? SecondsLeft
    {
        get
        {
            long left = long.MaxValue;
            if (Seconds(end) is > 0 and var endTime) left = endTime - DateTimeUtils.GetCurrentTime();
            else if (AutoCycleStart > 0 && AutoCycleLast > 0) left = SecondsLeftThisWeek();
            // The last day counts too.
            if (DaysAfterFirstLaunchMax > 0)
                left = Math.Min(left, (DaysAfterFirstLaunchMax + 1L) * DateTimeUtils.SECONDS_IN_DAY - History.GetSecondsFromFirstLaunch());
            if (Location == SpecialOfferLocation.TravelDeal) left = Math.Min(left, History.TDEndTime - DateTimeUtils.GetCurrentTime());
            return left == long.MaxValue ? null : (int)Math.Clamp(left, 0, int.MaxValue);
        }
    }

    /// <summary>Whether the player can have it now.</summary>
    public bool IsAvailable =>
        SecondsLeft != 0 && DateTimeUtils.GetCurrentTime() >= Seconds(start) && IsForPlayer()
        && Packs.All(pack => pack.IsInitialized) && !Packs.All(pack => pack.IsSoldOut);

    /// <summary>Whether it may speak up by itself: the player can pay for some of it.</summary>
    public bool IsPayable => Packs.Any(pack => pack is { IsSoldOut: false, IsPayable: true });

    /// <summary>Whether the player can pay for some of it before it ends.</summary>
    public bool IsInReach => Packs.Any(pack => !pack.IsSoldOut && pack.CanPayIn(DaysToCome));

    /// <summary>So often he can come at this hour of the day before it ends, each time with another day's pocket money.</summary>
    public int DaysToCome
    {
        get
        {
            int left = Math.Min(SecondsLeft ?? int.MaxValue, Seasons[Location]?.Invoke() ?? int.MaxValue);
            return left == int.MaxValue ? left : (int)((left - 1) / DateTimeUtils.SECONDS_IN_DAY);
        }
    }

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Fails with a <see cref="JsonException"/> when it is no offer that this build knows.</summary>
    public static SpecialOffer Read(JsonElement json, IEnumerable<OfferSegment> segments)
    {
        string text = json.GetRawText();
        var offer = FieldJson.Read<SpecialOffer>(text);
        // The fields of a single pack stand among those of the offer.
        offer.Packs = offer.type.ToLowerInvariant() switch
        {
            "" => throw new JsonException($"offer {offer.Id} has no type"),
            // Only what is for money stands in a group.
            "group" => [.. offer.group.Where(pack => pack.ProductKey != "")],
            "coins" => [FieldJson.Read<GameSpecialOfferMiniPack>(text)],
            _ => [FieldJson.Read<StoreSpecialOfferMiniPack>(text)],
        };
        foreach (var pack in offer.Packs) pack.Offer = offer;
        offer.linkedSegments = [.. segments.Where(segment => offer.segments.Contains(segment.Id))];
        return offer;
    }

    bool IsForPlayer()
    {
        var history = History;
        int level = GameController.Instance!.HighestLevel, spent = history.GetTotalMoneySpentCeil();
        int days = history.GetDaysFromFirstLaunch(), withoutPurchase = history.GetDaysWithoutPurchase();
        return level > MinLevel && (MaxLevel <= MinLevel || level <= MaxLevel)
            && spent >= MinWastedMoney && (MaxWastedMoney <= 0 || spent <= MaxWastedMoney)
            && days >= DaysAfterFirstLaunchMin && withoutPurchase >= DaysWithoutPurchase
            && (DaysWithoutPurchaseFromLaunch <= 0 || (!history.IsDepositor() && withoutPurchase >= DaysWithoutPurchaseFromLaunch))
            && (PurchasedOffer == "" || history.IsProductPurchased(PurchasedOffer))
            && (segments.Count == 0 || linkedSegments.Any(segment => segment.Includes(history)))
            && Conditions[Location]?.Invoke() != false;
    }

    // On the player's calendar, on which Sunday is both the first day and the seventh.
    int SecondsLeftThisWeek()
    {
        int now = DateTimeUtils.GetCurrentLocalTime();
        int day = ((int)DateTimeUtils.UnixTimeToDateTime(now).DayOfWeek - AutoCycleStart % DaysOfWeek + DaysOfWeek) % DaysOfWeek;
        return Math.Max(0, (AutoCycleLast - day) * DateTimeUtils.SECONDS_IN_DAY - now % DateTimeUtils.SECONDS_IN_DAY);
    }

    // Milliseconds, as a number or as a text; none or anything else is no time.
    static long Seconds(JsonElement time) => long.TryParse(time.ToString(), out long milliseconds) ? milliseconds / 1000 : 0;
}
