namespace Hopreel.Server.Social;

/// <summary>
/// Protects players from somebody who creates many players from one address. Such players are not refused, because they may also be a school class. But if
/// more than ten come from one address on a day, the others are isolated on their first day: real players from other addresses do not see them in rankings and
/// get no letters from them, and isolated players cannot join clans that these players lead. In the database, the column "household" has a hash of the address
/// that a player came from, or "" for this computer. The column "crowd" has the same hash while the player is isolated, or else "".
/// </summary>
static class AddressGroups
{
    const int MaxPlayersPerAddress = 10;

    /// <summary>Returns the column "crowd" for a player who is just being created: the hash of their address if they must be isolated, or else "".</summary>
    public static string CrowdOfNewcomer(Call call) =>
        call.AddressHash != ""
        && call.Store.Value<long>($"SELECT count(*) FROM player WHERE household = {call.AddressHash} AND came > {call.UnixSeconds - Call.SecondsPerDay}")
            >= MaxPlayersPerAddress
            ? call.AddressHash
            : "";

    /// <summary>Ends the isolation of players who were created at least a day ago.</summary>
    public static void EndIsolation(Store store, DateTimeOffset now) =>
        store.Run($"UPDATE player SET crowd = '' WHERE crowd <> '' AND came <= {now.ToUnixTimeSeconds() - Call.SecondsPerDay}");

    /// <summary>
    /// The hash of the address that the player came from. Lists show the player all who are not isolated, and isolated players with the same hash.
    /// </summary>
    public static string AddressHashOf(Call call) => call.Store.Value<string>($"SELECT household FROM player WHERE tag = {call.Player}") ?? "";

    /// <summary>
    /// The hash of the address that the player came from if there are isolated players with the same hash, or else "". Players with the same value see the same
    /// lists.
    /// </summary>
    public static string GroupSeenBy(Call call) =>
        AddressHashOf(call) is var hash && call.Store.Value<long>($"SELECT EXISTS (SELECT * FROM player WHERE crowd = {hash} AND crowd <> '')") != 0
            ? hash
            : "";

    /// <summary>Whether the player is isolated from another player. Nobody is isolated from neighbours (simulated players).</summary>
    public static bool IsIsolatedFrom(Call call, string other) =>
        call.Store.Value<long>(
            $"""
            SELECT EXISTS (SELECT * FROM player AS own JOIN player AS other ON other.tag = {other}
            WHERE own.tag = {call.Player} AND own.crowd NOT IN ('', other.household) AND NOT EXISTS (SELECT * FROM neighbour WHERE tag = other.tag))
            """
        ) != 0;

    /// <summary>
    /// Whether the player's address allows them to join a clan. Each clan can have at most ten members from one address, except from the founder's. So nobody
    /// can fill all clans with players whom they have created, not even over many days.
    /// </summary>
    public static bool CanJoin(Call call, string clan, string founder) =>
        !IsIsolatedFrom(call, founder)
        && call.Store.Value<long>(
            $"""
            SELECT count(*) FROM player AS own JOIN player AS member ON member.household = own.household
            WHERE own.tag = {call.Player} AND own.household <> '' AND own.clan IS NOT {clan} AND member.clan = {clan}
                AND own.household <> coalesce((SELECT household FROM player WHERE tag = {founder}), '')
            """
        ) < MaxPlayersPerAddress;

    /// <summary>The address hash of a player who was created within the last day; "" for all others.</summary>
    public static string HashOfNewcomer(Store store, string player, DateTimeOffset now) =>
        store.Value<string>($"SELECT household FROM player WHERE tag = {player} AND came > {now.ToUnixTimeSeconds() - Call.SecondsPerDay}") ?? "";

    /// <summary>Whether the other player may be the same person: the same player, or both were created within the last day from the same address.</summary>
    public static bool MayBeSamePerson(Call call, string other) =>
        other == call.Player
        || (HashOfNewcomer(call.Store, call.Player, call.Now) is not "" and var addressHash && HashOfNewcomer(call.Store, other, call.Now) == addressHash);
}
