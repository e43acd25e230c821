using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The place in the game where an offer is made.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<SpecialOfferLocation>))]
public enum SpecialOfferLocation
{
    None,
    Default,
    Game,

    /// <summary>Sells a product of the shop for less.</summary>
    Bank = 4,

    NoLives = 8,

    /// <summary>Shown in the shop, from where it opens in a window of its own.</summary>
    DefaultOrNoLives,

    /// <summary>Shown when the player has no carrots left.</summary>
    OutOfMove = 14,

    /// <summary>Has an icon on the map, and opens by itself once a day at most.</summary>
    Discount,

    PiggyBank,

    /// <summary>A pack that the shop always sells.</summary>
    BankBoosters = 22,

    /// <summary>The golden ticket of the season pass, once a month.</summary>
    BattlePass,

    /// <summary>Sold by a traveller, who stays at the fair for one day.</summary>
    TravelDeal,

    EndlessTreasure,
    ET,
    TeamGift,
    TG,
}
