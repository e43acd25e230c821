namespace Hopreel.Server.World;

/// <summary>
/// A round of the tournaments, which follow each other without a gap: players compete from Monday to Thursday, clans from Friday to Sunday. Players' rounds
/// have even numbers.
/// </summary>
readonly record struct Round(long Number)
{
    /// <summary>The start of round 0: the first Monday after the start of Unix time.</summary>
    static readonly DateTimeOffset firstMonday = new(1970, 1, 5, 0, 0, 0, TimeSpan.Zero);

    const int Days = 7, PlayersDays = 4;

    /// <summary>Stars and shields that are collected per point, on average. Those on the middle row of the slot machine count.</summary>
    public const double StarsAPoint = .21, ShieldsAPoint = .26;

    public double CountsAPoint => IsOfClans ? ShieldsAPoint : StarsAPoint;

    public bool IsOfClans => Number % 2 != 0;

    public DateTimeOffset Begin => firstMonday.AddDays(Number / 2 * Days + (IsOfClans ? PlayersDays : 0));

    public DateTimeOffset End => new Round(Number + 1).Begin;

    /// <summary>From here on, an hour before the end, neighbours collect nothing more: none of them overtakes a player at the last moment.</summary>
    public DateTimeOffset LastCall => End.AddHours(-1);

    public static Round At(DateTimeOffset now)
    {
        var (week, day) = Math.DivRem((now - firstMonday).Days, Days);
        return new(week * 2L + (day >= PlayersDays ? 1 : 0));
    }
}
