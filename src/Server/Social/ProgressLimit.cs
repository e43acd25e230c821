namespace Hopreel.Server.Social;

/// <summary>
/// Limits how fast the progress that other players see can grow, see <see cref="MaxPerDay"/>. Progress beyond the limit becomes visible later. The save itself
/// is not changed.
/// </summary>
/// <remarks>
/// A manipulated client can still win a tournament. Limits for shorter times would not prevent that, because honest players may spend the savings of a month
/// within minutes, with up to 70 stars for each spin on average. From the next tournament on, <see cref="Simulation.Matchmaking"/> keeps such a client away
/// from players who collect less.
/// </remarks>
static class ProgressLimit
{
    /// <summary>
    /// The most points, stars or shields that a player can collect per day. They are limited by the carrots that the player can spend: 5,000 with the savings
    /// of a month and all pocket money, according to "bench -- economy". Each carrot brings at most two points, and fewer stars or shields.
    /// </summary>
    const double MaxPerDay = 10_000;

    /// <summary>A save may report the progress of this many seconds more than have passed since the last save.</summary>
    const double MaxSecondsAtOnce = Call.SecondsPerDay;

    /// <summary>Returns how much of the progress in the player's save others can see now.</summary>
    public static Progress Apply(Call call, Progress saved)
    {
        double now = call.UnixSeconds;
        var (before, playedUntil) = call.Store.All($"SELECT points, cups, shields, played_until FROM player WHERE tag = {call.Player}", static row =>
            (new Progress(row.GetInt64(0), row.GetInt64(1), row.GetInt64(2)), row.GetDouble(3))
        )[0];
        bool isFirst = playedUntil == 0;
        // The first save may report the progress of a whole day. So may the first save after the server's clock was set back. Otherwise, the player's progress
        // would stay hidden until the clock shows the later time again.
        if (isFirst || playedUntil > now)
            playedUntil = now - MaxSecondsAtOnce;
        long maxGrowth = (long)((now - playedUntil) / Call.SecondsPerDay * MaxPerDay);
        var shown = new Progress(
            Math.Min(saved.Points, before.Points + maxGrowth),
            Math.Min(saved.Cups, before.Cups + maxGrowth),
            Math.Min(saved.Shields, before.Shields + maxGrowth)
        );
        if (isFirst)
        {
            ExcludeEarlierProgress(call, saved.Points - shown.Points, saved.Cups - shown.Cups, saved.Shields - shown.Shields);
            shown = saved;
        }
        else
        {
            long grown = Math.Max(shown.Points - before.Points, Math.Max(shown.Cups - before.Cups, shown.Shields - before.Shields));
            playedUntil += Math.Max(grown, 0) / MaxPerDay * Call.SecondsPerDay;
        }
        call.Store.Run($"UPDATE player SET played_until = {Math.Max(playedUntil, now - MaxSecondsAtOnce)} WHERE tag = {call.Player}");
        return shown;
    }

    /// <summary>
    /// Excludes what the player had collected before they came to this server from all rankings and tournaments. The player's profile still shows it.
    /// </summary>
    static void ExcludeEarlierProgress(Call call, long points, long cups, long shields)
    {
        call.Store.Run($"UPDATE player SET points_before = points_before + {points}, brought = brought + {points} WHERE tag = {call.Player}");
        call.Store.Run(
            $"""
            UPDATE effort SET start = start + CASE round % 2 WHEN 0 THEN {cups} ELSE {shields} END FROM field WHERE id = field AND player = {call.Player}
            """
        );
    }

    /// <summary>All that the player has ever collected. Points bring levels. Stars (cups) and shields count for the two tournaments.</summary>
    public readonly record struct Progress(long Points, long Cups, long Shields);
}
