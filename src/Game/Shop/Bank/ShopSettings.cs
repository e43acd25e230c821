using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Bank;

/// <summary>What the stall sells for coins: content/settings/ShopSettings.json.</summary>
public sealed class ShopSettings : IJsonOnDeserialized
{
    /// <summary>What is always there.</summary>
    public List<ShopItem> items = [];

    /// <summary>What the player may have for his fair, once and for good.</summary>
    public List<ShopItem> ornaments = [];

    /// <summary>Once a day, beside the bargains: the first that is for the player's level and the day.</summary>
    public List<ShopItem> freeItems = [];

    /// <summary>One of them each day, in turns, for so few coins that a newcomer has them.</summary>
    public List<ShopItem> littleItems = [];

    /// <summary>So many of them are on offer each day, in turns.</summary>
    public List<ShopItem> discountItems = [];

    /// <inheritdoc cref="discountItems"/>
    public int discountsADay = 2;

    // A slip takes a gift or a price out of its row: nobody pays for an empty box, or has for nothing what costs something.
    void IJsonOnDeserialized.OnDeserialized()
    {
        foreach (var shelf in (List<ShopItem>[])[items, ornaments, littleItems, discountItems]) shelf.RemoveAll(static item => item.price <= 0 || !item.HasGoods);
        freeItems.RemoveAll(static item => !item.HasGoods);
    }
}
