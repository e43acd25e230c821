using System.Text.Json;

namespace Hopreel.Server.Calls;

/// <summary>
/// The road for everything that the server gives. A grant is written by the call that decides it; answers repeat it until the player's save
/// says that he has it, and games take each number once. So whatever is lost on the way, each comes exactly once.
/// </summary>
static class Grants
{
    /// <summary>So long a player may go back to an older save, which lacks what a newer one had.</summary>
    const long MillisecondsKept = 400L * 86400 * 1000;

    /// <summary>Beyond any time in milliseconds. A save that says more would leave its player without numbers.</summary>
    public const long HighestNumber = 1L << 53;

    /// <param name="source">Where it comes from, for whoever shows it.</param>
    /// <param name="pack">One of the game's GiftPacks.json.</param>
    /// <param name="giver">Another player who has brought it to him, and whom the game names with it.</param>
    public static void Give(Call call, string player, string source, string pack, string giver = "") => Add(call, player, source, pack, gifts: null, giver);

    /// <param name="gifts">Named like those in the game's GiftPacks.json.</param>
    /// <inheritdoc cref="Give(Call, string, string, string, string)"/>
    public static void Give(Call call, string player, string source, IEnumerable<Gift> gifts) =>
        Add(call, player, source, pack: null, JsonSerializer.SerializeToUtf8Bytes(gifts, JsonSerializerOptions.Web));

    /// <summary>What the player's save does not know of.</summary>
    /// <param name="taken">The last number that it knows, if the game says so: it may be on another computer than the save that came last.</param>
    public static List<Grant> Open(Store store, string player, long? taken) => store.All(
        $"""
        SELECT number, source, pack, grant.gifts, tag, nick FROM grant LEFT JOIN player ON tag = giver
        WHERE grant.player = {player} AND number > coalesce({taken}, (SELECT taken FROM player WHERE tag = {player})) ORDER BY number
        """,
        static row => new Grant(row.GetInt64(0), row.GetString(1), row[2] as string, row[3] is byte[] gifts ? new(gifts) : null, row[4] as string, row[5] as string));

    /// <summary>The player's save has all up to this number.</summary>
    public static void Settle(Call call, long taken)
    {
        taken = Math.Min(taken, HighestNumber);
        call.Store.Run($"UPDATE player SET taken = {taken} WHERE tag = {call.Player} AND taken <> {taken}");
        // By a clock that is ahead, even the newest would be old: and one that his game knows, but not the records, tells of lost time.
        call.Store.Run($"DELETE FROM grant WHERE player = {call.Player} AND number <= {Math.Min(taken, call.Millisecond) - MillisecondsKept}");
    }

    // Numbers only rise, also after these records were lost or the clock was set back: games skip what is not above their last.
    static void Add(Call call, string player, string source, string? pack, byte[]? gifts, string giver = "")
    {
        call.Store.Run($"UPDATE player SET granted = max(granted + 1, taken + 1, {call.Millisecond}) WHERE tag = {player}");
        call.Store.Run($"INSERT INTO grant SELECT tag, granted, {source}, {pack}, {gifts}, {giver} FROM player WHERE tag = {player}");
    }
}
