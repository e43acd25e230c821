using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Makes sure that players get nothing twice after the database has lost what they were given in the last hours, for example because an old backup was
/// restored. Their clients still have these gifts. If a client knows a gift that the database does not know, everything that the player could have received
/// until then is marked as received.
/// </summary>
static class DataLoss
{
    /// <summary>
    /// How many grants (gifts from the server) are stored per player although only the client knows them. The limit keeps a manipulated client from filling
    /// the database.
    /// </summary>
    const int MaxUnknownGrants = 10;

    /// <param name="lastGrant">The number of the last grant that the player's client has received.</param>
    /// <param name="lastLetterGrant">The number of the last grant that came with a letter from the fair.</param>
    /// <param name="waitingResults">
    /// Contains "0" if the player has not taken the result of a tournament for players yet, according to their client, and "1" for one of a tournament for clans.
    /// </param>
    public static void MarkReceived(Call call, long lastGrant, long lastLetterGrant, string waitingResults)
    {
        lastGrant = Math.Min(lastGrant, Grants.MaxNumber);
        // If the database lacks a grant that the client knows and that is newer than this, it has lost data. An older grant shows that only if its number is
        // higher than the last one in the database, because the server deletes old grants.
        long knownSince = call.UnixMilliseconds - Grants.MillisecondsKept;
        var (isLost, knowsLetters) = call.Store.All(
            $"""
            SELECT {lastGrant} > min(granted, {knownSince}) AND NOT EXISTS (SELECT * FROM grant WHERE player = tag AND number = {lastGrant}),
                {lastLetterGrant} <= min({knownSince}, seen * 1000) OR EXISTS (SELECT * FROM grant WHERE player = tag AND number = {lastLetterGrant})
            FROM player WHERE tag = {call.Player}
            """,
            static row => (row.GetBoolean(0), row.GetBoolean(1))
        )[0];
        if (!isLost)
            return;
        var lastGrantTime = DateTimeOffset.FromUnixTimeMilliseconds(Math.Min(lastGrant, call.UnixMilliseconds));
        // First creates all mail that was due until the last grant. Otherwise, this mail would be created later, and would count as new.
        MailDelivery.Deliver(call with { Now = lastGrantTime });
        // Marks the mail until the last grant as opened. Leaves out letters from the fair if the database knows the last one that the player has opened: it
        // then knows which of these letters are really unopened.
        call.Store.Run(
            $"""
            UPDATE mail SET taken = 1
            WHERE receiver = {call.Player} AND time <= {lastGrantTime.ToUnixTimeSeconds()} AND NOT ({knowsLetters} AND source = {Mails.FromFair})
            """
        );
        call.Store.Run(
            $"""
            INSERT OR IGNORE INTO help (clan, time, player)
            SELECT clan, time, {call.Player} FROM message WHERE clan = {Clans.ClanOf(call)} AND request > 0 AND time <= {lastGrant}
            """
        );
        // Even rounds are for players, and odd ones for clans.
        long round = TournamentRound.At(lastGrantTime).Number;
        call.Store.Run(
            $"""
            UPDATE effort SET claimed = 1
            WHERE player = {call.Player} AND field IN (SELECT id FROM field WHERE round < {round} AND instr({waitingResults}, round % 2) = 0)
            """
        );
        // Stores that the player was invited, but not by whom. So the player cannot name an inviter any more, unless their save says that they never have (see
        // SocialNetwork.WasNeverInvited).
        call.Store.Run($"INSERT INTO invitation (player, inviter, thanked) VALUES ({call.Player}, '', 1) ON CONFLICT DO UPDATE SET thanked = 1");
        // gifts = -1 means that all gifts to clans that the player has bought until now have been delivered, see ClanChat.PostBoughtGifts.
        call.Store.Run($"UPDATE player SET gifts = -1, granted = max(granted, {lastGrant}) WHERE tag = {call.Player}");
        // Adds an empty grant, so that the database knows this number from now on.
        call.Store.Run($"INSERT OR IGNORE INTO grant (player, number, source, gifts) VALUES ({call.Player}, {lastGrant}, '', {"[]"u8.ToArray()})");
        call.Store.Run(
            $"""
            DELETE FROM grant WHERE player = {call.Player}
            AND number IN (SELECT number FROM grant WHERE player = {call.Player} AND source = '' ORDER BY number DESC LIMIT -1 OFFSET {MaxUnknownGrants})
            """
        );
    }
}
