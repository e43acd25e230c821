using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The place of the game that an offer belongs to.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<SpecialOfferLocation>))]
public enum SpecialOfferLocation
{
    None, Default, Game,

    /// <summary>Sells a product of the stall for less.</summary>
    Bank = 4,

    NoLives = 8,

    /// <summary>Lies in the stall, and opens its own window there.</summary>
    DefaultOrNoLives,

    /// <summary>When the carrots are gone.</summary>
    OutOfMove = 14,

    /// <summary>An icon on the map, and once a day more than that.</summary>
    Discount,

    PiggyBank,

    /// <summary>A pack that always lies in the stall.</summary>
    BankBoosters = 22,

    /// <summary>The season pass, once a month.</summary>
    BattlePass,

    /// <summary>Somebody who comes for a day.</summary>
    TravelDeal,

    EndlessTreasure, ET, TeamGift, TG,
}
