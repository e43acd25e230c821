using System.Text.Json;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>What players bring from the social network: a name, friends and invitations.</summary>
static class SocialNetwork
{
    const int NoSuchPlayer = 10001,
        AlreadyClaimed = 10002;

    const int MinLevelOfInvited = 3,
        MaxInvitationGifts = 20;

    /// <summary>
    /// How many invited players become the inviter's friends automatically. Without this limit, somebody could create so many players that the inviter's real
    /// friends are hidden among them.
    /// </summary>
    const int MaxInvitedFriends = 100;

    public static object MyInfo(Call call)
    {
        // Ignores the address of the player's picture, because other players' clients would send requests to whatever server this address names.
        // Gives a player who has no name yet the one with which they have signed in.
        string name = call.Name("first_name").Replace('_', ' ');
        if (call.Store.Run($"UPDATE player SET nick = {name} WHERE tag = {call.Player} AND nick = ''") > 0)
            Players.UpdateNameInSearch(call);
        Newcomers.AddNeighbourFriends(call);
        return call.Store.All($"SELECT network, nick FROM player WHERE tag = {call.Player}", row => new
        {
            facebookId = row.IsDBNull(0) ? "" : row.GetString(0),
            userTag = call.Player,
            gameName = row.GetString(1),
        })[0];
    }

    /// <summary>
    /// Stores the player's friends in the social network. Those who have reported the player as a friend, too, become the player's friends in the game. So
    /// nobody learns anything about strangers by reporting them.
    /// </summary>
    public static object? SaveFriends(Call call)
    {
        const int longestId = 20;
        call.Store.Run($"DELETE FROM acquaintance WHERE player = {call.Player}");
        foreach (string friend in call.Texts("fbfriendidlist").Where(static id => id.Length <= longestId))
            call.Store.Run($"INSERT OR IGNORE INTO acquaintance (player, id) VALUES ({call.Player}, {friend})");
        call.Store.Run(
            $"""
            INSERT OR IGNORE INTO follow (player, followed) SELECT {call.Player}, friend.player
            FROM acquaintance AS known JOIN identity AS friend ON friend.id = known.id JOIN identity AS own ON own.player = known.player
            JOIN acquaintance AS back ON back.player = friend.player AND back.id = own.id
            WHERE known.player = {call.Player} AND friend.player <> {call.Player}
            """
        );
        return null;
    }

    /// <summary>Other players who have a name, as opponents for the player: friends first, then random ones.</summary>
    public static object RandomPlayers(Call call)
    {
        int count = (int)call.Number("count", max: 100);
        string group = AddressGroups.GroupSeenBy(call);
        var all = call.Lists.Get(call, $"players with a name {group}", () =>
            call.Store.All($"SELECT tag FROM player WHERE nick <> '' AND crowd IN ('', {group})", static row => row.GetString(0))
        );
        var chosen = new HashSet<string>();
        // One more than necessary, because the caller may be among them.
        while (chosen.Count < Math.Min(count + 1, all.Count))
            chosen.Add(all[Random.Shared.Next(all.Count)]);
        return new
        {
            fbPlayerList = call.Store.All(
                $"""
                SELECT tag, nick, picture, followed IS NOT NULL AS friend, avatar
                FROM player LEFT JOIN follow ON followed = tag AND follow.player = {call.Player}
                WHERE nick <> '' AND tag <> {call.Player} AND crowd IN ('', {group}) AND tag IN (
                    SELECT followed FROM follow WHERE player = {call.Player} UNION SELECT value FROM json_each({JsonSerializer.Serialize(chosen)}))
                ORDER BY friend DESC, random() LIMIT {count}
                """,
                row => new
                {
                    usertag = row.GetString(0),
                    fbname = row.GetString(1),
                    fbpic = Players.PictureAddress(call, row.GetString(2)),
                    friend = row.GetBoolean(3),
                    avatar = row.GetString(4),
                }
            ),
        };
    }

    /// <summary>Records who has invited the player, and gives the player a gift at once. This is possible only once.</summary>
    public static object ClaimInvitation(Call call)
    {
        string inviter = call.Text("inviteUseId").Trim(' ', '#').ToUpperInvariant();
        string? known = call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {inviter}");
        if (known == null || known == call.Player)
            return new { code = NoSuchPlayer };
        // The stored inviter is "" if the database has lost some data, see DataLoss. The player's save then tells whether they have ever named an inviter.
        if (InviterOf(call, call.Player) is { } earlierInviter && !(earlierInviter == "" && WasNeverInvited(call)))
            // Reports success if the player names the same inviter again, because the first response may have been lost.
            return new { code = earlierInviter == inviter ? 0 : AlreadyClaimed };
        // Two players cannot have invited each other.
        if (InviterOf(call, inviter) == call.Player)
            return new { code = AlreadyClaimed, isOwnGuest = true };
        call.Store.Run($"INSERT OR REPLACE INTO invitation (player, inviter) VALUES ({call.Player}, {inviter})");
        Grants.Give(call, call.Player, "invitation", "InviteGift");
        Players.Befriend(call, inviter);
        RewardInviter(call);
        return new { code = 0 };
    }

    /// <summary>
    /// Rewards the inviter once the player has reached <see cref="MinLevelOfInvited"/>: the player becomes the inviter's friend, and the inviter gets the same
    /// gift as the player. Only the first <see cref="MaxInvitationGifts"/> invitations bring a gift, so that creating players for it is not worth the effort.
    /// </summary>
    public static void RewardInviter(Call call)
    {
        string? inviter = call.Store.Value<string>(
            $"""
            SELECT inviter FROM invitation JOIN player ON tag = player WHERE player = {call.Player} AND thanked = 0 AND level >= {MinLevelOfInvited}
            """
        );
        if (inviter == null || AddressGroups.IsIsolatedFrom(call, inviter))
            return;
        call.Store.Run($"UPDATE invitation SET thanked = 1 WHERE player = {call.Player}");
        var invitedCounts = call.Store.All(
            $"UPDATE player SET guests = guests + 1 WHERE tag = {inviter} AND guests < {MaxInvitedFriends} RETURNING guests",
            static row => row.GetInt64(0)
        );
        if (invitedCounts is not [var count])
            return;
        Players.Befriend(call with { Player = inviter }, call.Player);
        if (count <= MaxInvitationGifts)
            Grants.Give(call, inviter, "invitation", "InviteGift", giver: call.Player);
    }

    /// <summary>
    /// Whether the player has never named an inviter, according to their save. The database itself cannot tell if it has lost some data, see DataLoss.
    /// </summary>
    static bool WasNeverInvited(Call call) =>
        call.Store.Value<long>(
            $"""
            SELECT count(*) FROM save
            WHERE player = {call.Player} AND json_valid(CAST(state AS TEXT)) AND json_extract(CAST(state AS TEXT), '$.progressData.EverInputInviteCode') = 0
            """
        ) > 0;

    static string? InviterOf(Call call, string player) => call.Store.Value<string>($"SELECT inviter FROM invitation WHERE player = {player}");
}
