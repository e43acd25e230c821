using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Corruption, a lost log or an old backup can cost the database what players were given in the last hours, but their games still have it. If a game knows a
/// gift that the database does not know, all that the player could have received until then is marked as received. So nothing is given twice.
/// </summary>
static class DataLoss
{
    /// <summary>How many unknown numbers are stored per player, so that a manipulated game cannot fill the database with them.</summary>
    const int MaxUnknownGrants = 10;

    /// <summary>30 days. Only a newer grant counts as lost if it is missing: earlier servers deleted older ones, and kept only the last number.</summary>
    const long MillisecondsOfKnownGrants = 30L * 86400 * 1000;

    /// <param name="lastGrant">The number of the last grant that the player's game has received.</param>
    /// <param name="lastLetterGrant">The number of the last grant that came with a letter from the fair.</param>
    public static void MarkReceived(Call call, long lastGrant, long lastLetterGrant)
    {
        lastGrant = Math.Min(lastGrant, Grants.MaxNumber);
        long knownSince = call.UnixMilliseconds - MillisecondsOfKnownGrants;
        var (isLost, knowsLetters) = call.Store.All(
            $"""
            SELECT {lastGrant} > granted OR ({lastGrant} > {knownSince} AND NOT EXISTS (SELECT * FROM grant WHERE player = tag AND number = {lastGrant})),
                {lastLetterGrant} <= min({knownSince}, seen * 1000) OR EXISTS (SELECT * FROM grant WHERE player = tag AND number = {lastLetterGrant})
            FROM player WHERE tag = {call.Player}
            """,
            static row => (row.GetBoolean(0), row.GetBoolean(1))
        )[0];
        if (!isLost)
            return;
        var lastGrantTime = DateTimeOffset.FromUnixTimeMilliseconds(Math.Min(lastGrant, call.UnixMilliseconds));
        // First creates all mail that was due until then. Otherwise it would be created later, and would count as new.
        MailDelivery.Deliver(call with { Now = lastGrantTime });
        // If the database knows the last letter from the fair that the player has opened, it knows all of them. So letters from the fair that it has as
        // unopened really are.
        call.Store.Run(
            $"""
            UPDATE mail SET taken = 1 WHERE receiver = {call.Player} AND time <= {lastGrantTime.ToUnixTimeSeconds()} AND NOT ({knowsLetters} AND source = {Mails.FromFair})
            """
        );
        call.Store.Run(
            $"""
            INSERT OR IGNORE INTO help (clan, time, player)
            SELECT clan, time, {call.Player} FROM message WHERE clan = {Clans.ClanOf(call)} AND request > 0 AND time <= {lastGrant}
            """
        );
        call.Store.Run(
            $"UPDATE effort SET claimed = 1 WHERE player = {call.Player} AND field IN (SELECT id FROM field WHERE round < {TournamentRound.At(lastGrantTime).Number})"
        );
        // Without an inviter: the player can name none any more, unless their save says that they never have (see SocialNetwork.WasNeverInvited).
        call.Store.Run($"INSERT INTO invitation (player, inviter, thanked) VALUES ({call.Player}, '', 1) ON CONFLICT DO UPDATE SET thanked = 1");
        // gifts = -1: all gifts to the clan that were bought until then have been delivered, see ClanChat.PostBoughtGifts.
        call.Store.Run($"UPDATE player SET gifts = -1, granted = max(granted, {lastGrant}) WHERE tag = {call.Player}");
        // An empty grant, so that the number is known from now on.
        call.Store.Run($"INSERT OR IGNORE INTO grant (player, number, source, gifts) VALUES ({call.Player}, {lastGrant}, '', {"[]"u8.ToArray()})");
        call.Store.Run(
            $"""
            DELETE FROM grant WHERE player = {call.Player}
            AND number IN (SELECT number FROM grant WHERE player = {call.Player} AND source = '' ORDER BY number DESC LIMIT -1 OFFSET {MaxUnknownGrants})
            """
        );
    }
}
