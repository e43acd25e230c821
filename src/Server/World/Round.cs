namespace Hopreel.Server.World;

/// <summary>
/// One tournament after the other, without a gap: players compete from Monday to Thursday, clans from Friday to Sunday. Even numbers are
/// the players' rounds.
/// </summary>
readonly record struct Round(long Number)
{
    /// <summary>The first Monday that clocks know.</summary>
    static readonly DateTimeOffset firstMonday = new(1970, 1, 5, 0, 0, 0, TimeSpan.Zero);

    const int Days = 7, PlayersDays = 4;

    /// <summary>What counts while somebody earns a point at the machine: stars and shields on the middle row.</summary>
    public const double StarsAPoint = .21, ShieldsAPoint = .26;

    public double CountsAPoint => IsOfClans ? ShieldsAPoint : StarsAPoint;

    public bool IsOfClans => Number % 2 != 0;

    public DateTimeOffset Begin => firstMonday.AddDays(Number / 2 * Days + (IsOfClans ? PlayersDays : 0));

    public DateTimeOffset End => new Round(Number + 1).Begin;

    /// <summary>Nobody's neighbours rush past him in the last hour.</summary>
    public DateTimeOffset LastCall => End.AddHours(-1);

    public static Round At(DateTimeOffset now)
    {
        var (week, day) = Math.DivRem((now - firstMonday).Days, Days);
        return new(week * 2L + (day >= PlayersDays ? 1 : 0));
    }
}
