using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map;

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

    /// <summary>In place of a pack: something that stands at the player's fair from then on, and at every other that he travels to.</summary>
    public Ornament? ornament;

    /// <summary>Of what is free: for players from this level on, and on these days of the week; none for every day.</summary>
    public int minLevel;

    /// <inheritdoc cref="minLevel"/>
    public List<DayOfWeek> days = [];

    /// <summary>It is sold only in these months of each year, 1 to 12; none for all.</summary>
    public int[] months = [];

    /// <summary>Until it is no longer sold; null for what stays.</summary>
    public int? SecondsLeft =>
        months.Length == 0 ? null
        : months.Contains(DateTimeUtils.UnixTimeToDateTime(GameServerTimer.GetServerTime()).Month) ? DateTimeUtils.GetNextMonthStartingTime() - GameServerTimer.GetServerTime()
        : 0;

    public int Price => price - price * discount / 100;

    public bool HasGoods => ornament != null || pack.gifts.Count > 0;
}
