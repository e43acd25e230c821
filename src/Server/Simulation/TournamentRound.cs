namespace Hopreel.Server.Simulation;

/// <summary>
/// A round of the tournaments. The rounds follow each other without a gap: players compete from Monday to Thursday, clans from Friday to Sunday. The players'
/// rounds have even numbers.
/// </summary>
readonly record struct TournamentRound(long Number)
{
    /// <summary>The start of round 0: the first Monday after the start of Unix time.</summary>
    static readonly DateTimeOffset firstMonday = new(1970, 1, 5, 0, 0, 0, TimeSpan.Zero);

    const int DaysPerRoundPair = 7,
        DaysForPlayers = 4;

    /// <summary>How many stars a player collects for each point that they earn, on average. Only stars on the middle row of the slot machine count.</summary>
    public const double StarsPerPoint = .21;

    /// <summary>
    /// How many shields a player collects for each point that they earn, on average. Only shields on the middle row of the slot machine count.
    /// </summary>
    public const double ShieldsPerPoint = .26;

    public double ScorePerPoint => IsForClans ? ShieldsPerPoint : StarsPerPoint;

    public bool IsForClans => Number % 2 != 0;

    public DateTimeOffset Begin => firstMonday.AddDays(Number / 2 * DaysPerRoundPair + (IsForClans ? DaysForPlayers : 0));

    public DateTimeOffset End => new TournamentRound(Number + 1).Begin;

    /// <summary>
    /// The time at which neighbours (simulated players) stop collecting. It is an hour before the end, so that none of them overtakes a player at the last
    /// moment.
    /// </summary>
    public DateTimeOffset NeighboursEnd => End.AddHours(-1);

    public static TournamentRound At(DateTimeOffset now)
    {
        var (week, day) = Math.DivRem((now - firstMonday).Days, DaysPerRoundPair);
        return new(week * 2L + (day >= DaysForPlayers ? 1 : 0));
    }
}
