using Hopreel.Game.Gifts;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Something on the shelf, for coins.</summary>
public sealed class ShopItem
{
    /// <summary>The key of its name, by which the save knows it too.</summary>
    public string name = "";

    /// <summary>Drawn in place of what the pack looks like.</summary>
    public string icon = "";

    /// <summary>Coins; 0 is a gift.</summary>
    public int price;

    /// <summary>Percent that are taken off the price.</summary>
    public int discount;

    public GiftPack pack = new();

    public int Price => price - price * discount / 100;
}
