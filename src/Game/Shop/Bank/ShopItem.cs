using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Something that the shop sells for coins, or gives away.</summary>
public sealed class ShopItem
{
    /// <summary>Text key of the item's name. Also identifies the item in saves.</summary>
    public string name = "";

    /// <summary>Name of a picture that is shown instead of the pack's own. Empty for the pack's own picture.</summary>
    public string icon = "";

    /// <summary>The price in coins, before the <see cref="discount"/>. 0 for a gift.</summary>
    public int price;

    /// <summary>The discount in percent of the <see cref="price"/>.</summary>
    public int discount;

    public GiftPack pack = new();

    /// <summary>
    /// An ornament that is sold instead of a pack. It stays at the player's fair, and at every other fair that they travel to. Null for a pack.
    /// </summary>
    public Ornament? ornament;

    /// <summary>For free items: the lowest level at which players get the item.</summary>
    public int minLevel;

    /// <summary>For free items: the days of the week on which the item is available. Empty for every day.</summary>
    public List<DayOfWeek> days = [];

    /// <summary>The months of every year in which the item is sold, 1 to 12. Empty if it is always sold.</summary>
    public int[] months = [];

    /// <summary>Seconds until the end of the month in which the item is sold; 0 if it is not sold now. Null if it is always sold.</summary>
    public int? SecondsLeft
    {
        get
        {
            if (months.Length == 0)
                return null;
            int now = GameServerTimer.GetServerTime();
            return months.Contains(DateTimeUtils.UnixTimeToDateTime(now).Month) ? DateTimeUtils.GetNextMonthStartingTime() - now : 0;
        }
    }

    public int Price => price - price * discount / 100;

    public bool HasGoods => ornament != null || pack.gifts.Count > 0;
}
