using System.Text.Json;

namespace Hopreel.Server.Requests;

/// <summary>
/// Delivers grants, which are gifts from the server to players. A grant is stored together with the change that causes it. Responses repeat the grant until
/// the client reports its number, and clients accept each number only once. So every grant arrives exactly once, even if responses get lost.
/// </summary>
static class Grants
{
    /// <summary>
    /// How long delivered grants are kept. If a player goes back to an older save within this time, they get the grants again that this save lacks.
    /// </summary>
    public const long MillisecondsKept = 400L * 86400 * 1000;

    /// <summary>
    /// The highest grant number that a save may report. Grant numbers are Unix times in milliseconds, which never get that far. If a save could report any
    /// number, it could leave no higher numbers for later grants.
    /// </summary>
    public const long MaxNumber = 1L << 53;

    /// <param name="source">What the gift is for, such as "mail". Clients use this to find their new grants.</param>
    /// <param name="pack">The name of a pack in the game's GiftPacks.json.</param>
    /// <param name="giver">The tag of another player who is the reason for the gift. The game shows the name of this player with the gift.</param>
    public static void Give(Call call, string player, string source, string pack, string giver = "") => Add(call, player, source, pack, gifts: null, giver);

    /// <param name="gifts">The gifts, named as in the game's GiftPacks.json.</param>
    /// <inheritdoc cref="Give(Call, string, string, string, string)"/>
    public static void Give(Call call, string player, string source, IEnumerable<Gift> gifts) =>
        Add(call, player, source, pack: null, JsonSerializer.SerializeToUtf8Bytes(gifts, JsonSerializerOptions.Web));

    /// <summary>Returns the grants that the player does not have yet.</summary>
    /// <param name="lastGrant">
    /// The number of the last grant that the client has. Null for the last grant in the player's save, which may come from another computer.
    /// </param>
    public static List<Grant> ListPending(Store store, string player, long? lastGrant) =>
        store.All(
            $"""
            SELECT number, source, pack, CAST(grant.gifts AS BLOB), tag, nick FROM grant LEFT JOIN player ON tag = giver
            WHERE grant.player = {player} AND number > coalesce({lastGrant}, (SELECT taken FROM player WHERE tag = {player}))
                -- Leaves out invalid gifts, which an operator may have written, because the client could not read the whole response.
                AND (grant.gifts IS NULL OR json_valid(CAST(grant.gifts AS TEXT)))
            ORDER BY number
            """,
            static row => new Grant(
                row.GetInt64(0),
                row.GetString(1),
                row[2] as string,
                row[3] is byte[] gifts ? new(gifts) : null,
                row[4] as string,
                row[5] as string
            )
        );

    /// <summary>Records that the player's save has all grants up to this number, and deletes very old grants.</summary>
    public static void MarkReceived(Call call, long lastGrant)
    {
        lastGrant = Math.Min(lastGrant, MaxNumber);
        call.Store.Run($"UPDATE player SET taken = {lastGrant} WHERE tag = {call.Player} AND taken <> {lastGrant}");
        // Measures the age of grants from the player's last grant, or from the current time if that is earlier. If only the current time counted and the clock
        // were ahead, even the newest grant would look old. The last grant must be kept: if a client reports a number that is missing here, DataLoss concludes
        // that the database has lost some data.
        call.Store.Run($"DELETE FROM grant WHERE player = {call.Player} AND number <= {Math.Min(lastGrant, call.UnixMilliseconds) - MillisecondsKept}");
    }

    // Stores a grant. Its number is always higher than that of the last one, even if the database was lost, the clock was set back or an operator has added a
    // grant, because clients ignore any other number.
    static void Add(Call call, string player, string source, string? pack, byte[]? gifts, string giver = "")
    {
        call.Store.Run(
            $"""
            UPDATE player SET granted = max(
                granted + 1, taken + 1, {call.UnixMilliseconds}, coalesce((SELECT max(number) + 1 FROM grant WHERE player = {player}), 0))
            WHERE tag = {player}
            """
        );
        call.Store.Run(
            $"""
            INSERT INTO grant (player, number, source, pack, gifts, giver)
            SELECT tag, granted, {source}, {pack}, {gifts}, {giver} FROM player WHERE tag = {player}
            """
        );
    }
}
