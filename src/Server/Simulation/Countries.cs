namespace Hopreel.Server.Simulation;

/// <summary>Countries, with the numbers that the protocol uses for them.</summary>
static class Countries
{
    public const int Australia = 13,
        Brazil = 30,
        Britain = 224,
        France = 73,
        Germany = 80,
        Ireland = 102,
        Italy = 104,
        Mexico = 137,
        Spain = 198,
        UnitedStates = 225;

    /// <summary>
    /// The time zone in which most people of each country live: its offset from UTC in January, in hours. The index is the country's number. Each line has
    /// twenty countries.
    /// </summary>
    // csharpier-ignore
    static readonly int[] utcOffsets =
    [
        2, 4, 1, 1, -11, 1, 1, -4, 13, -4, -3, 4, -4, 11, 1, 4, -5, 3, 6, -4,
        3, 1, -6, 1, -4, 6, -4, 1, 2, 0, -3, 6, 8, 2, 0, 2, 7, 1, -5, -1,
        -5, 1, 1, -3, 8, 7, 6, -5, 3, 1, 1, -10, -6, 0, 1, -5, 2, 1, 1, 3,
        -4, -4, -5, 2, -6, 1, 3, 2, 3, -3, 0, 12, 2, 1, -3, -10, 5, 1, 0, 4,
        1, 0, 1, 2, -2, -4, -4, 10, -6, 0, 0, -4, -5, 0, -6, 8, 1, 0, 6, 7,
        4, 3, 0, 2, 1, -5, 9, 3, 5, 3, 12, 9, 9, 3, 6, 7, 2, 2, 2, 0,
        2, 1, 2, 1, 8, 1, 3, 2, 8, 5, 0, 1, 12, -4, 0, 4, 3, -6, 10, 2,
        1, 8, -4, 1, 2, 6, 2, 12, 6, 1, -4, 11, 13, -6, 1, 1, -11, 12, 10, 1,
        4, 5, 9, 2, -5, 10, -3, -5, 8, -8, 1, 0, -4, 3, 4, 2, 3, 2, 0, -4,
        -4, -3, -4, 13, 1, 0, 3, 0, 1, 4, 0, 8, 1, 1, 11, 3, 2, -2, 1, 6,
        2, -3, 1, 2, 1, 1, 3, 8, 5, 3, 7, 9, 0, 13, 13, -4, 1, 3, 5, -5,
        12, 3, 3, 4, 0, -6, -11, -3, 5, 11, 1, -4, 7, -4, -4, 12, 1, 3, 2, 2,
        0,
    ];

    /// <summary>The local time in a country. UTC if there is no country with this number, which an operator may have written into the database.</summary>
    public static DateTime TimeIn(int country, DateTimeOffset time) => time.UtcDateTime.AddHours(utcOffsets.ElementAtOrDefault(country));
}
