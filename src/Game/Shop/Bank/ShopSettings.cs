using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Bank;

/// <summary>What the shop sells for coins: content/settings/ShopSettings.json.</summary>
public sealed class ShopSettings : IJsonOnDeserialized
{
    /// <summary>Goods that are always for sale.</summary>
    public List<ShopItem> items = [];

    /// <summary>Ornaments for the player's fair. Each can be bought once, and stays for good.</summary>
    public List<ShopItem> ornaments = [];

    /// <summary>The free items. Each day, players get the first in the list that is for their level and for that day of the week.</summary>
    public List<ShopItem> freeItems = [];

    /// <summary>Goods so cheap that newcomers can buy them. One of them is for sale each day, in turn.</summary>
    public List<ShopItem> littleItems = [];

    /// <summary>Goods with a discount. Each day, <see cref="discountsADay"/> of them are for sale, in turn.</summary>
    public List<ShopItem> discountItems = [];

    /// <summary>How many of the <see cref="discountItems"/> are for sale each day.</summary>
    public int discountsADay = 2;

    // Removes items without goods or without a price, which are mistakes in the settings. Otherwise players would pay for an empty box, or get for free
    // what should cost something.
    void IJsonOnDeserialized.OnDeserialized()
    {
        foreach (var shelf in (List<ShopItem>[])[items, ornaments, littleItems, discountItems])
            shelf.RemoveAll(static item => item.price <= 0 || !item.HasGoods);
        freeItems.RemoveAll(static item => !item.HasGoods);
    }
}
