using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Simulation;

// What neighbours do, and when the server computes it:
//
//     Neighbours                                When                                                               Class
//     play, and collect for tournaments         every hour, for all of them; stores only what has changed          SimulatedWorld
//     join players' clans                       every hour                                                         ClanRecruits
//     are opponents in a tournament             when a player or their clan takes part                             Matchmaking
//     talk, greet and help in their clan        when a member's game asks for news, or anybody looks at the clan   NeighbourChat
//     read and answer a friend's letters        when that friend's game asks for news or letters                   MailDelivery
//     become friends of a new player            when the player has signed in                                      Newcomers

/// <summary>
/// A neighbour, which is a simulated player. When they play and how many points they earn depends only on their tag, their country and the time. So this can
/// be computed for any time, and nothing has to run while nobody looks.
/// </summary>
sealed record Neighbour(string Tag, string Nick, int Country)
{
    public const int VisitsPerDay = 3;

    /// <summary>Points per day of the least active neighbour who plays daily.</summary>
    const double MinPointsPerDay = 15;

    /// <summary>Points per day of the most active neighbour.</summary>
    const double MaxPointsPerDay = 600;

    /// <summary>
    /// The share of neighbours who earn hardly any points, as if they played only now and then. They stay weak, so that new players find opponents of their
    /// own strength even after years.
    /// </summary>
    const double ShareOfOccasionalPlayers = .2;

    /// <summary>The day on which the first neighbours started to play. The others followed within <see cref="DaysUntilLastStart"/>.</summary>
    static readonly DateTime firstStart = new(2024, 1, 1);

    const int DaysUntilLastStart = 730;

    /// <summary>SQL that creates a view of all neighbours in the database.</summary>
    public const string View = $"CREATE TEMP VIEW neighbour AS SELECT * FROM player WHERE {SqlCondition}";

    /// <summary>
    /// An SQL condition that finds the neighbours in the table "player". Their <see cref="NetworkId"/> is negative, and the text "-1" comes before "0".
    /// </summary>
    public const string SqlCondition = "network < '0'";

    /// <summary>Hours of the day at which neighbours play. The more often an hour is listed, the more of them play then.</summary>
    static readonly int[] usualHours = [7, 8, 10, 12, 12, 13, 15, 16, 17, 18, 18, 19, 19, 20, 20, 20, 21, 21, 22, 23];

    readonly int[] visitHours =
    [
        .. Enumerable.Range(0, VisitsPerDay).Select(visit => usualHours[(int)(SeededRandom($"{Tag} visit {visit}") * usualHours.Length)]),
    ];

    readonly DateTime firstDay = firstStart.AddDays((int)(SeededRandom($"{Tag} first day") * DaysUntilLastStart));

    /// <summary>Points that the neighbour earns on an average day.</summary>
    public double PointsPerDay { get; } =
        SeededRandom($"{Tag} habit") < ShareOfOccasionalPlayers
            ? MinPointsPerDay * Math.Pow(SeededRandom($"{Tag} zeal"), 4)
            : MinPointsPerDay * Math.Pow(MaxPointsPerDay / MinPointsPerDay, SeededRandom($"{Tag} zeal"));

    /// <summary>The neighbour's identity in the social network. It is negative, unlike those of real players, so nobody can log in with it.</summary>
    public long NetworkId => -1 - (long)(SeededRandom($"{Tag} network") * (1L << 48));

    /// <summary>Reads a row that contains the tag, the name and the country, in this order.</summary>
    public static Neighbour Read(SqliteDataReader row) => new(row.GetString(0), row.GetString(1), (int)row.GetInt64(2));

    /// <summary>Whether the neighbour plays at this time. A visit takes one hour of their local time.</summary>
    public bool PlaysAt(DateTimeOffset time) => visitHours.Contains(Countries.TimeIn(Country, time).Hour);

    /// <summary>The neighbour's visits between two times, the earliest first. Each begins some minutes after the full hour.</summary>
    public IEnumerable<DateTimeOffset> VisitsBetween(DateTimeOffset after, DateTimeOffset until)
    {
        var utcOffset = Countries.TimeIn(Country, until) - until.UtcDateTime;
        for (var day = (after.UtcDateTime + utcOffset).Date; day <= until.UtcDateTime + utcOffset; day = day.AddDays(1))
        {
            foreach (int hour in visitHours.Distinct().Order())
            {
                var time = new DateTimeOffset(day.AddHours(hour + SeededRandom($"{Tag} minute {(day - firstStart).Days} {hour}")) - utcOffset, TimeSpan.Zero);
                if (time > after && time <= until)
                    yield return time;
            }
        }
    }

    /// <summary>Whether the neighbour does a certain thing on this visit, such as sending a life.</summary>
    /// <param name="share">On what share of all visits the neighbour does this, from 0 to 1.</param>
    public bool IsInMood(string mood, DateTimeOffset visit, double share) =>
        SeededRandom($"{Tag} {mood} {(visit.UtcDateTime - firstStart).TotalMinutes:0}") < share;

    /// <summary>When the neighbour next reads the clan's messages: within 15 minutes while they play, or else on their next visit.</summary>
    public DateTimeOffset NextReadingAfter(DateTimeOffset after) =>
        PlaysAt(after)
            ? after.AddMinutes(1 + 14 * SeededRandom($"{Tag} looks in {after.ToUnixTimeSeconds()}"))
            : VisitsBetween(after, after.AddDays(1)).First();

    /// <summary>All points that the neighbour has earned by this time.</summary>
    public long PointsAt(DateTimeOffset time)
    {
        var localTime = Countries.TimeIn(Country, time);
        double before = PointsBefore(localTime.Date),
            today = PointsBefore(localTime.Date.AddDays(1)) - before;
        return (long)(before + today * visitHours.Count(hour => hour < localTime.Hour) / VisitsPerDay);
    }

    // Returns the points that the neighbour has earned before this day. The points of each day are random, but can be computed without those of the days
    // before.
    double PointsBefore(DateTime day) => PointsPerDay * Math.Max(0, (day - firstDay).Days + SeededRandom($"{Tag} day {(day - firstStart).Days}"));

    /// <summary>A random-looking number from 0 to 1 that depends only on the text, so it is the same in every run.</summary>
    public static double SeededRandom(string seed)
    {
        ulong hash = 14695981039346656037;
        foreach (char letter in seed)
            hash = (hash ^ letter) * 1099511628211;
        // Mixes the bits again. Otherwise, similar texts, such as those for two successive days, would get similar numbers.
        hash = (hash ^ (hash >> 32)) * 0xd6e8feb86659fd93;
        hash ^= hash >> 32;
        return (hash >> 11) / (double)(1UL << 53);
    }
}
