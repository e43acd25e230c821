namespace Hopreel.Server.Social;

/// <summary>
/// What others see of somebody's progress grows no faster than the best can play, whatever his game reports: nobody leaps far ahead in a ranking
/// or a tournament. What is over counts later. The save itself stays as it is.
/// </summary>
static class BestPlay
{
    /// <summary>
    /// Points, stars or shields. The machine takes a hundred carrots a spin, but nobody has carrots for more: a month's savings and the fullest
    /// purse pay for 5,000, says "bench -- economy", and each brings two points at most, and fewer of the others.
    /// </summary>
    const double MostADay = 10_000;

    /// <summary>Seconds of such play that may come at once, on top of those since the last save.</summary>
    const double AtOnce = Call.SecondsADay;

    /// <summary>So much of what the player's save says is for others now.</summary>
    public static Progress Show(Call call, Progress saved)
    {
        double now = call.Second;
        var (before, until) = call.Store.All($"SELECT points, cups, shields, played_until FROM player WHERE tag = {call.Player}",
            static row => (new Progress(row.GetInt64(0), row.GetInt64(1), row.GetInt64(2)), row.GetDouble(3)))[0];
        bool isFirst = until == 0;
        // A clock that was ahead for a while holds nobody up.
        if (isFirst || until > now) until = now - AtOnce;
        long most = (long)((now - until) / Call.SecondsADay * MostADay);
        var shown = new Progress(
            Math.Min(saved.Points, before.Points + most), Math.Min(saved.Cups, before.Cups + most), Math.Min(saved.Shields, before.Shields + most));
        if (isFirst)
        {
            StartFrom(call, saved.Points - shown.Points, saved.Cups - shown.Cups, saved.Shields - shown.Shields);
            shown = saved;
        }
        else
        {
            long grown = Math.Max(shown.Points - before.Points, Math.Max(shown.Cups - before.Cups, shown.Shields - before.Shields));
            until += Math.Max(grown, 0) / MostADay * Call.SecondsADay;
        }
        call.Store.Run($"UPDATE player SET played_until = {Math.Max(until, now - AtOnce)} WHERE tag = {call.Player}");
        return shown;
    }

    /// <summary>What he had before he came here is his, but counts for no ranking and for no tournament.</summary>
    static void StartFrom(Call call, long points, long cups, long shields)
    {
        call.Store.Run($"UPDATE player SET points_before = points_before + {points}, brought = brought + {points} WHERE tag = {call.Player}");
        call.Store.Run($"""
            UPDATE effort SET start = start + CASE round % 2 WHEN 0 THEN {cups} ELSE {shields} END FROM field WHERE id = field AND player = {call.Player}
            """);
    }

    /// <summary>All that ever counted, for levels and for both tournaments.</summary>
    public readonly record struct Progress(long Points, long Cups, long Shields);
}
