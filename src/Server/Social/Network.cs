using Hopreel.Server.World;

namespace Hopreel.Server.Social;

/// <summary>What players bring from their social network: a name, friends and those whom they invite.</summary>
static class Network
{
    const int NoSuchPlayer = 10001, AlreadyClaimed = 10002;

    public static object MyInfo(Call call)
    {
        // Its address of a picture counts for nothing: the games of others would call whatever its owner likes.
        string name = call.Name("first_name", 40).Replace('_', ' ');
        call.Store.Run($"UPDATE player SET nick = {name} WHERE tag = {call.Player} AND nick = ''");
        Newcomers.MeetFriends(call);
        return call.Store.All($"SELECT network, nick FROM player WHERE tag = {call.Player}",
            row => new { facebookId = row.IsDBNull(0) ? "" : row.GetString(0), userTag = call.Player, gameName = row.GetString(1) })[0];
    }

    /// <summary>Friends there are friends here, once both play.</summary>
    public static object? MyFriends(Call call)
    {
        foreach (string friend in call.Texts("fbfriendidlist"))
            call.Store.Run($"INSERT OR IGNORE INTO follow SELECT {call.Player}, player FROM identity WHERE id = {friend} AND player <> {call.Player}");
        return null;
    }

    /// <summary>Others who have a name, to play against: friends first, and else whoever it may be.</summary>
    public static object RandomPlayers(Call call) => new
    {
        fbPlayerList = call.Store.All(
            $"""
            SELECT tag, nick, picture, followed IS NOT NULL AS friend FROM player LEFT JOIN follow ON followed = tag AND follow.player = {call.Player}
            WHERE nick <> '' AND tag <> {call.Player} ORDER BY friend DESC, random() LIMIT {call.Number("count", most: 100)}
            """,
            row => new { usertag = row.GetString(0), fbname = row.GetString(1), fbpic = Players.PictureAddress(call, row.GetString(2)), friend = row.GetBoolean(3) }),
    };

    /// <summary>A new player names, once, who invited him. Both get the same present, and are friends.</summary>
    public static object ClaimInvitation(Call call)
    {
        string inviter = call.Text("inviteUseId").Trim(' ', '#').ToUpperInvariant();
        string? known = call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {inviter}");
        if (known == null || known == call.Player) return new { code = NoSuchPlayer };
        if (call.Store.Run($"INSERT OR IGNORE INTO invitation VALUES ({call.Player}, {inviter})") == 0)
        {
            // Whoever names the same once more has not heard the answer.
            bool isSame = call.Store.Value<string>($"SELECT inviter FROM invitation WHERE player = {call.Player}") == inviter;
            return new { code = isSame ? 0 : AlreadyClaimed };
        }
        foreach (var (player, friend) in ((string, string)[])[(call.Player, inviter), (inviter, call.Player)])
        {
            Grants.Give(call, player, "invitation", "InviteGift");
            call.Store.Run($"INSERT OR IGNORE INTO follow VALUES ({player}, {friend})");
        }
        return new { code = 0 };
    }
}
