using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The place in the game where an offer is made. The game shows no offers for the places without a description.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<SpecialOfferLocation>))]
public enum SpecialOfferLocation
{
    None,
    Default,
    Game,

    /// <summary>The offer sells a product of the shop for less, in the product's own row (<see cref="Shop.Bank.UIProduct"/>).</summary>
    Bank = 4,

    NoLives = 8,

    /// <summary>The offer has a banner in the shop. A tap opens it in a window of its own.</summary>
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

    /// <summary>Like <see cref="Discount"/>, but made by a traveller, who stays at the fair (the map) for one day.</summary>
    TravelDeal,

    /// <summary>
    /// The offer is a treasure of the treasure hunt, which shows and sells it in its own window. The offer's conditions, such as a level, have no effect there.
    /// </summary>
    EndlessTreasure,

    ET,

    /// <summary>Like <see cref="Discount"/>, but only for players who are in a clan.</summary>
    TeamGift,

    TG,
}
