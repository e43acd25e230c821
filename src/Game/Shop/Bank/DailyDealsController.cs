namespace Hopreel.Game.Shop.Bank;

/// <summary>
/// Manages the daily deals: a free box and a few cheap or discounted items for each day on the player's calendar, each available once. Also manages the
/// ornaments that the player has bought for their fair (the map). Ornaments stay for good.
/// </summary>
public sealed class DailyDealsController : SceneSingleton<DailyDealsController>
{
    readonly ShopSettings settings = ResourceManager.GetSettings<ShopSettings>();

    /// <summary>Raised when a new day has begun, with new deals.</summary>
    public event Action? DayChanged;

    public IEnumerable<ShopItem> Deals
    {
        get
        {
            if (FreeItem is { } gift)
                yield return gift;
            foreach (var item in PickForToday(settings.littleItems, count: 1).Concat(PickForToday(settings.discountItems, settings.discountsADay)))
                yield return item;
        }
    }

    /// <summary>Whether the player can still open today's free box.</summary>
    public bool HasFreeBox => FreeItem is { } gift && !IsTaken(gift);

    public int SecondsLeft => Data.day + DateTimeUtils.SECONDS_IN_DAY - DateTimeUtils.GetCurrentLocalTime();

    /// <summary>The names of all ornaments that the player has, the latest last.</summary>
    public IReadOnlyList<string> Ornaments => Data.ornaments;

    ShopItem? FreeItem
    {
        get
        {
            // The box that the player has taken stays the box of that day, even if the player then reaches the level of another one.
            foreach (var item in settings.freeItems)
                if (IsTaken(item))
                    return item;
            var (level, day) = (GameController.Instance.HighestLevel, DateTimeUtils.UnixTimeToDateTime(Data.day).DayOfWeek);
            foreach (var item in settings.freeItems)
                if (level >= item.minLevel && (item.days.Count == 0 || item.days.Contains(day)))
                    return item;
            return null;
        }
    }

    /// <summary>The ornaments that the player can buy now, followed by those that they have.</summary>
    public IEnumerable<ShopItem> VisibleOrnaments => settings.ornaments.Where(item => IsTaken(item) || item.SecondsLeft != 0).OrderBy(IsTaken);

    static DailyDealsData Data => StorageController.Part<DailyDealsData>();

    public bool IsTaken(ShopItem item) => (item.ornament == null ? Data.taken : Data.ornaments).Contains(item.name);

    /// <summary>
    /// Takes the price and, unless the item is always for sale, records that the player has it. Give the player the goods in the same frame, so that both
    /// are saved together. Returns false if the player cannot buy the item.
    /// </summary>
    public bool TryBuy(ShopItem item)
    {
        if (IsTaken(item) || item.SecondsLeft == 0 || !GameController.Instance.TrySpendCoins(item.Price))
            return false;
        if (item.ornament != null)
            Data.ornaments.Add(item.name);
        else if (!settings.items.Contains(item))
            Data.taken.Add(item.name);
        return true;
    }

    static IEnumerable<ShopItem> PickForToday(List<ShopItem> items, int count)
    {
        count = Math.Clamp(count, 0, items.Count);
        int first = Data.day / DateTimeUtils.SECONDS_IN_DAY * count;
        return Enumerable.Range(first, count).Select(turn => items[turn % items.Count]);
    }

    protected override void OnUpdate()
    {
        if (!DateTimeUtils.TryStartNewDay(ref Data.day))
            return;
        Data.taken.Clear();
        DayChanged.Raise();
    }
}
