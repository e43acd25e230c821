using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>A special event as the settings describe it. How far the player is in it stands in its record in the save.</summary>
public sealed class SpecialEventItem
{
    /// <summary>Never used for anything else: its record is found by it.</summary>
    public string id = "";

    /// <summary>UTC. Without an end it stays.</summary>
    public DateTime start, end;

    /// <summary>It comes again on these days of each year.</summary>
    public bool yearly;

    /// <summary>It is for players above this level.</summary>
    public int aboveLevel;

    /// <summary>How it looks, like an offer: its words, its icon on the map and the scene on its stage.</summary>
    public SpecialOfferSO look = new();

    /// <summary>What it is made of.</summary>
    public List<EventPart> parts = [];

    /// <summary>When it began last and when that ended or ends, in seconds; 0 for never.</summary>
    public (int Start, int End) RunAt(int now)
    {
        int years = yearly ? Math.Max(0, DateTimeUtils.UnixTimeToDateTime(now).Year - start.Year) : 0;
        // This year's may be yet to come.
        if (years > 0 && TimeOf(start, years) > now) years--;
        return (TimeOf(start, years), TimeOf(end, years));

        static int TimeOf(DateTime time, int years) => time == default ? 0 : DateTimeUtils.DateTimeToUnixTime(time.AddYears(years));
    }

    /// <summary>The first of that kind; null when it has none.</summary>
    public T? GetPart<T>() where T : EventPart => parts.OfType<T>().FirstOrDefault();
}
