using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Damage, a lost log or an old copy can take from the records what a player was given in their last hours, but not from his game. Whatever he
/// could have had until then counts as given: nothing comes twice.
/// </summary>
static class LostTime
{
    /// <summary>Of each player. Whoever has his game name ever more numbers fills no records.</summary>
    const int MostNumbers = 10;

    /// <summary>Of what was given before, only the last number is known: earlier servers kept no more.</summary>
    const long MillisecondsKnown = 30L * 86400 * 1000;

    /// <param name="taken">The last number that the player's game knows of what he was given.</param>
    /// <param name="letter">The same of what the fair has written to him.</param>
    public static void MakeUpFor(Call call, long taken, long letter)
    {
        taken = Math.Min(taken, Grants.HighestNumber);
        long known = call.Millisecond - MillisecondsKnown;
        var (isLost, knowsLetters) = call.Store.All(
            $"""
            SELECT {taken} > granted OR ({taken} > {known} AND NOT EXISTS (SELECT * FROM grant WHERE player = tag AND number = {taken})),
                {letter} <= min({known}, seen * 1000) OR EXISTS (SELECT * FROM grant WHERE player = tag AND number = {letter})
            FROM player WHERE tag = {call.Player}
            """, static row => (row.GetBoolean(0), row.GetBoolean(1)))[0];
        if (!isLost) return;
        var then = DateTimeOffset.FromUnixTimeMilliseconds(Math.Min(taken, call.Millisecond));
        // Also what would be written to him once more.
        Post.Deliver(call with { Now = then });
        // Older records that know the last letter that he has opened know all of them.
        call.Store.Run($"""
            UPDATE mail SET taken = 1 WHERE receiver = {call.Player} AND time <= {then.ToUnixTimeSeconds()} AND NOT ({knowsLetters} AND source = {Mails.FromFair})
            """);
        call.Store.Run($"""
            INSERT OR IGNORE INTO help (clan, time, player)
            SELECT clan, time, {call.Player} FROM message WHERE clan = {Clans.ClanOf(call)} AND request > 0 AND time <= {taken}
            """);
        call.Store.Run($"UPDATE effort SET claimed = 1 WHERE player = {call.Player} AND field IN (SELECT id FROM field WHERE round < {Round.At(then).Number})");
        // By nobody, unless his save knows better.
        call.Store.Run($"INSERT INTO invitation (player, inviter, thanked) VALUES ({call.Player}, '', 1) ON CONFLICT DO UPDATE SET thanked = 1");
        // What was bought until then lies in the clan already.
        call.Store.Run($"UPDATE player SET gifts = -1, granted = max(granted, {taken}) WHERE tag = {call.Player}");
        // An empty one: from now on the number is known.
        call.Store.Run($"INSERT OR IGNORE INTO grant (player, number, source, gifts) VALUES ({call.Player}, {taken}, '', {"[]"u8.ToArray()})");
        call.Store.Run($"""
            DELETE FROM grant WHERE player = {call.Player}
            AND number IN (SELECT number FROM grant WHERE player = {call.Player} AND source = '' ORDER BY number DESC LIMIT -1 OFFSET {MostNumbers})
            """);
    }
}
