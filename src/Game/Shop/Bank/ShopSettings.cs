using System.Text.Json.Serialization;

namespace Hopreel.Game.Shop.Bank;

/// <summary>What the shop sells for coins: content/settings/ShopSettings.json.</summary>
public sealed class ShopSettings : IJsonOnDeserialized
{
    /// <summary>Goods that are always for sale.</summary>
    public List<ShopItem> items = [];

    /// <summary>Ornaments for the player's fair. Each can be bought once, and stays for good.</summary>
    public List<ShopItem> ornaments = [];

    /// <summary>The free item of the day. It is the first in the list that is for the player's level and the day of the week.</summary>
    public List<ShopItem> freeItems = [];

    /// <summary>Goods so cheap that newcomers can buy them. One of them is for sale each day, in turn.</summary>
    public List<ShopItem> littleItems = [];

    /// <summary>Goods with a discount. Each day, <see cref="discountsADay"/> of them are for sale, in turn.</summary>
    public List<ShopItem> discountItems = [];

    /// <inheritdoc cref="discountItems"/>
    public int discountsADay = 2;

    // A mistake in the settings can leave an item without goods or without a price. Such items are removed, so that nobody pays for an empty box or
    // gets for free what should cost something.
    void IJsonOnDeserialized.OnDeserialized()
    {
        foreach (var shelf in (List<ShopItem>[])[items, ornaments, littleItems, discountItems])
            shelf.RemoveAll(static item => item.price <= 0 || !item.HasGoods);
        freeItems.RemoveAll(static item => !item.HasGoods);
    }
}
