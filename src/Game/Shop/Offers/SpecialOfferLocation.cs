using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The place in the game where an offer is made.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<SpecialOfferLocation>))]
public enum SpecialOfferLocation
{
    None,
    Default,
    Game,

    /// <summary>The offer sells a product of the shop for less.</summary>
    Bank = 4,

    NoLives = 8,

    /// <summary>The offer is shown in the shop. A tap opens it in a window of its own.</summary>
    DefaultOrNoLives,

    /// <summary>The offer is shown when the player has no carrots left.</summary>
    OutOfMove = 14,

    /// <summary>The offer has an icon on the map, and opens by itself once a day at most.</summary>
    Discount,

    PiggyBank,

    /// <summary>The offer is a pack that the shop always sells.</summary>
    BankBoosters = 22,

    /// <summary>The offer sells the golden ticket of the season pass, once a month.</summary>
    BattlePass,

    /// <summary>The offer is made by a traveller, who stays at the fair (the map) for one day.</summary>
    TravelDeal,

    EndlessTreasure,
    ET,
    TeamGift,
    TG,
}
