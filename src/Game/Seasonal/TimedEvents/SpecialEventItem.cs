using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>A special event from the settings. The player's progress in the event is in the save: <see cref="EventData.SEvent"/>.</summary>
public sealed class SpecialEventItem
{
    /// <summary>Identifies the event in saves, so never use it again for another event.</summary>
    public string id = "";

    /// <summary>When the event begins, in UTC.</summary>
    public DateTime start;

    /// <summary>When the event ends, in UTC. Without an end, the event runs for ever, and a yearly one begins anew each year.</summary>
    public DateTime end;

    /// <summary>Whether the event is repeated on the same dates every year.</summary>
    public bool yearly;

    /// <summary>Only players above this level get the event.</summary>
    public int aboveLevel;

    /// <summary>How the event looks, described like an offer: its texts, its icon on the map and the scene on its stage.</summary>
    public SpecialOfferSO look = new();

    public List<EventPart> parts = [];

    /// <summary>
    /// The start and the end of the event's latest run or, if the event has never run yet, of its first, as Unix times. 0 for a time that the settings do
    /// not give.
    /// </summary>
    public (int Start, int End) GetLatestRun(int now)
    {
        int years = yearly ? Math.Max(0, DateTimeUtils.UnixTimeToDateTime(now).Year - start.Year) : 0;
        // Returns the run of last year if this year's has not begun yet.
        if (years > 0 && TimeOf(start, years) > now)
            years--;
        return (TimeOf(start, years), TimeOf(end, years));

        static int TimeOf(DateTime time, int years) => time == default ? 0 : DateTimeUtils.DateTimeToUnixTime(time.AddYears(years));
    }

    public T? GetPart<T>()
        where T : EventPart => parts.OfType<T>().FirstOrDefault();
}
