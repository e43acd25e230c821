using System.Text.Json;

namespace Hopreel.Server.Requests;

/// <summary>
/// Delivers everything that the server gives to players. A grant is stored together with the change that causes it. Responses repeat it until the player's
/// save reports its number, and games accept each number only once. So every grant arrives exactly once, even if responses get lost.
/// </summary>
static class Grants
{
    /// <summary>How long delivered grants are kept. A player who goes back to an older save within this time gets again what that save lacks.</summary>
    const long MillisecondsKept = 400L * 86400 * 1000;

    /// <summary>
    /// The highest number that a save may report. Grant numbers are times in milliseconds, which never get that far. A save that reported a higher one would
    /// leave no numbers for later grants.
    /// </summary>
    public const long MaxNumber = 1L << 53;

    /// <param name="source">What it is for, such as "mail". Games look up their new grants by it.</param>
    /// <param name="pack">The name of a pack in the game's GiftPacks.json.</param>
    /// <param name="giver">The tag of another player who is the reason for it. The game shows their name with it.</param>
    public static void Give(Call call, string player, string source, string pack, string giver = "") => Add(call, player, source, pack, gifts: null, giver);

    /// <param name="gifts">Named like those in the game's GiftPacks.json.</param>
    /// <inheritdoc cref="Give(Call, string, string, string, string)"/>
    public static void Give(Call call, string player, string source, IEnumerable<Gift> gifts) =>
        Add(call, player, source, pack: null, JsonSerializer.SerializeToUtf8Bytes(gifts, JsonSerializerOptions.Web));

    /// <summary>Returns the grants that the player's save does not have yet.</summary>
    /// <param name="lastGrant">The last number that the calling game has. Null: that of the player's last save, which may come from another computer.</param>
    public static List<Grant> ListPending(Store store, string player, long? lastGrant) =>
        store.All(
            $"""
            SELECT number, source, pack, grant.gifts, tag, nick FROM grant LEFT JOIN player ON tag = giver
            WHERE grant.player = {player} AND number > coalesce({lastGrant}, (SELECT taken FROM player WHERE tag = {player})) ORDER BY number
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

    /// <summary>Notes that the player's save has all grants up to this number, and deletes very old ones.</summary>
    public static void MarkReceived(Call call, long lastGrant)
    {
        lastGrant = Math.Min(lastGrant, MaxNumber);
        call.Store.Run($"UPDATE player SET taken = {lastGrant} WHERE tag = {call.Player} AND taken <> {lastGrant}");
        // The age is measured from the player's last grant, unless the clock is behind it: a clock that is ahead would make even the newest grant look old.
        // The last one must be kept: if a game reports a number that is missing here, DataLoss concludes that the database has lost some data.
        call.Store.Run($"DELETE FROM grant WHERE player = {call.Player} AND number <= {Math.Min(lastGrant, call.UnixMilliseconds) - MillisecondsKept}");
    }

    // Numbers always increase, even if the database was lost or the clock was set back: games ignore a number that is not above their last one.
    static void Add(Call call, string player, string source, string? pack, byte[]? gifts, string giver = "")
    {
        call.Store.Run($"UPDATE player SET granted = max(granted + 1, taken + 1, {call.UnixMilliseconds}) WHERE tag = {player}");
        call.Store.Run($"INSERT INTO grant SELECT tag, granted, {source}, {pack}, {gifts}, {giver} FROM player WHERE tag = {player}");
    }
}
