using Microsoft.Data.Sqlite;

namespace Hopreel.Server.World;

/// <summary>
/// A simulated player. All that he ever does follows from his tag and the clock, so nothing need be remembered of him, and a year in
/// which nobody looks costs nothing.
/// </summary>
sealed record Neighbour(string Tag, string Nick, int Country)
{
    public const int VisitsADay = 3;

    /// <summary>What those who play daily earn on most days: with some fifteen spins, or nearly six hundred.</summary>
    const double LeastPointsADay = 15, MostPointsADay = 600;

    /// <summary>The share of those who come only now and then. So a newcomer finds some of his own strength after years, too.</summary>
    const double Seldom = .2;

    /// <summary>The first came on that day, and others for two years.</summary>
    static readonly DateTime opening = new(2024, 1, 1);

    const int DaysOfOpening = 730;

    /// <summary>All that are in the records.</summary>
    public const string View = $"CREATE TEMP VIEW neighbour AS SELECT * FROM player WHERE {IsOne}";

    /// <summary>Whether a row is one of them.</summary>
    public const string IsOne = "network < '0'";

    /// <summary>When people have time to play: an hour that is named more often suits more of them.</summary>
    static readonly int[] usualHours = [7, 8, 10, 12, 12, 13, 15, 16, 17, 18, 18, 19, 19, 20, 20, 20, 21, 21, 22, 23];

    readonly int[] visits = [.. Enumerable.Range(0, VisitsADay).Select(visit => usualHours[(int)(Chance($"{Tag} visit {visit}") * usualHours.Length)])];

    readonly DateTime firstDay = opening.AddDays((int)(Chance($"{Tag} first day") * DaysOfOpening));

    /// <summary>What he earns on most days.</summary>
    public double PointsADay { get; } = Chance($"{Tag} habit") < Seldom
        ? LeastPointsADay * Math.Pow(Chance($"{Tag} zeal"), 4)
        : LeastPointsADay * Math.Pow(MostPointsADay / LeastPointsADay, Chance($"{Tag} zeal"));

    /// <summary>Below 0, as nobody's identity in the social network is: so nobody can log in with it.</summary>
    public long Network => -1 - (long)(Chance($"{Tag} network") * (1L << 48));

    /// <summary>From a row with his tag, his name and his country.</summary>
    public static Neighbour Read(SqliteDataReader row) => new(row.GetString(0), row.GetString(1), row.GetInt32(2));

    /// <summary>He is at the machine in this hour of his day.</summary>
    public bool PlaysAt(DateTimeOffset time) => visits.Contains(Countries.TimeIn(Country, time).Hour);

    /// <summary>When he has come between two moments, the earliest first: each time some minutes after the hour.</summary>
    public IEnumerable<DateTimeOffset> VisitsBetween(DateTimeOffset after, DateTimeOffset until)
    {
        var ahead = Countries.TimeIn(Country, until) - until.UtcDateTime;
        for (var day = (after.UtcDateTime + ahead).Date; day <= until.UtcDateTime + ahead; day = day.AddDays(1))
        {
            foreach (int hour in visits.Distinct().Order())
            {
                var time = new DateTimeOffset(day.AddHours(hour + Chance($"{Tag} minute {(day - opening).Days} {hour}")) - ahead, TimeSpan.Zero);
                if (time > after && time <= until) yield return time;
            }
        }
    }

    /// <summary>Whether he is in the mood for something on one of his visits.</summary>
    /// <param name="share">Of all his visits.</param>
    public bool Feels(string mood, DateTimeOffset visit, double share) => Chance($"{Tag} {mood} {(visit.UtcDateTime - opening).TotalMinutes:0}") < share;

    /// <summary>When he next looks at what his clan says: in a few minutes while he plays, or else with his next visit.</summary>
    public DateTimeOffset LooksIn(DateTimeOffset after) => PlaysAt(after)
        ? after.AddMinutes(1 + 14 * Chance($"{Tag} looks in {after.ToUnixTimeSeconds()}"))
        : VisitsBetween(after, after.AddDays(1)).First();

    /// <summary>What all his visits until then have brought him.</summary>
    public long PointsAt(DateTimeOffset time)
    {
        var here = Countries.TimeIn(Country, time);
        double before = PointsBefore(here.Date), today = PointsBefore(here.Date.AddDays(1)) - before;
        return (long)(before + today * visits.Count(hour => hour < here.Hour) / VisitsADay);
    }

    // No day is like the other, yet none needs those before it.
    double PointsBefore(DateTime day) => PointsADay * Math.Max(0, (day - firstDay).Days + Chance($"{Tag} day {(day - opening).Days}"));

    /// <summary>From 0 to 1, and always the same for the same thing, in every run.</summary>
    public static double Chance(string what)
    {
        ulong hash = 14695981039346656037;
        foreach (char letter in what) hash = (hash ^ letter) * 1099511628211;
        // Otherwise one day would be much like the next.
        hash = (hash ^ (hash >> 32)) * 0xd6e8feb86659fd93;
        hash ^= hash >> 32;
        return (hash >> 11) / (double)(1UL << 53);
    }
}
