using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Server.World;

/// <summary>
/// A simulated player. All that he ever does follows from his tag and the clock, so nothing need be remembered of him, and a year in
/// which nobody looks costs nothing.
/// </summary>
sealed record Neighbour(string Tag, string Nick, int Country, string? Clan = null)
{
    const int Faces = 8, VisitsADay = 3;

    /// <summary>What the busiest earn on most days, with nearly six hundred spins.</summary>
    const double MostPointsADay = 600;

    /// <summary>The first came on that day, and others for two years.</summary>
    static readonly DateTime opening = new(2024, 1, 1);

    const int DaysOfOpening = 730;

    /// <summary>When people have time to play: an hour that is named more often suits more of them.</summary>
    static readonly int[] usualHours = [7, 8, 10, 12, 12, 13, 15, 16, 17, 18, 18, 19, 19, 20, 20, 20, 21, 21, 22, 23];

    readonly int[] visits = [.. Enumerable.Range(0, VisitsADay).Select(visit => usualHours[(int)(Chance($"{Tag} visit {visit}") * usualHours.Length)])];

    // Most play little. So a newcomer finds some of his own strength at any time, and whoever plays every day still has somebody ahead.
    readonly double pointsADay = MostPointsADay * Math.Pow(Chance($"{Tag} zeal"), 3);

    readonly DateTime firstDay = opening.AddDays((int)(Chance($"{Tag} first day") * DaysOfOpening));

    /// <summary>The same that games show for somebody with this tag.</summary>
    public string Picture => $"pictures/player-{Tag.Sum(static letter => letter) % Faces + 1}.png";

    /// <summary>Below 0, as nobody's identity in the social network is: so nobody can log in with it.</summary>
    public long Network => -1 - (long)(Chance($"{Tag} network") * (1L << 48));

    /// <summary>He is at the machine in this hour of his day.</summary>
    public bool PlaysAt(DateTimeOffset time) => visits.Contains(Countries.TimeIn(Country, time).Hour);

    /// <summary>What all his visits until then have brought him.</summary>
    public long PointsAt(DateTimeOffset time)
    {
        var here = Countries.TimeIn(Country, time);
        double before = PointsBefore(here.Date), today = PointsBefore(here.Date.AddDays(1)) - before;
        return (long)(before + today * visits.Count(hour => hour < here.Hour) / VisitsADay);
    }

    // No day is like the other, yet none needs those before it.
    double PointsBefore(DateTime day) => pointsADay * Math.Max(0, (day - firstDay).Days + Chance($"{Tag} {day:yyyyMMdd}"));

    /// <summary>From 0 to 1, and always the same for the same thing.</summary>
    static double Chance(string what) => BinaryPrimitives.ReadUInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(what))) / (ulong.MaxValue + 1.0);
}
