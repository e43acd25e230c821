using System.Security.Cryptography;
using System.Text;
using Hopreel.Server.Social;
using Hopreel.Server.World;

namespace Hopreel.Server.Door;

/// <summary>Who plays. Sessions and tokens are kept as hashes: whoever reads the file cannot play as somebody else.</summary>
static class Accounts
{
    /// <summary>Finds the player by the social network's identity, the token or the device, in this order; else there is a new one.</summary>
    public static object Login(Call call)
    {
        var store = call.Store;
        string device = call.Text("deviceid"), token = call.Text("token"), network = call.Text("facebookid"), access = call.Text("facebooktoken");
        if (!network.All(char.IsAsciiDigit) || (network != "" && access == "")) throw new Refusal("facebookid must be a number, and have its token");
        // Every profile shows the identity, so it proves nothing without the network's token that came with it last.
        string? guest = network == "" ? null : store.Value<string>($"SELECT player FROM identity WHERE id = {network} AND token = {Hash(access)}");
        string player = guest
            ?? store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(token)} AND player = {call.Text("usertag")}")
            ?? store.Value<string>($"SELECT player FROM device WHERE id = {device}")
            ?? Welcome(call);
        if (device != "") store.Run($"INSERT OR REPLACE INTO device (id, player) VALUES ({device}, {player})");
        if (call.Field("country") != null) store.Run($"UPDATE player SET country = {call.Number("country", Players.NoCountry)} WHERE tag = {player}");
        Newcomers.MeetCountrymen(call with { Player = player });
        if (network != "")
        {
            // An identity leads to the first who comes with it. Once he is gone, only who can prove that it is his has it again.
            store.Run($"""
                INSERT INTO identity VALUES ({network}, {Hash(access)}, {player})
                ON CONFLICT DO UPDATE SET player = excluded.player, token = excluded.token
                WHERE player = excluded.player OR (player IS NULL AND token = excluded.token)
                """);
            store.Run($"UPDATE OR IGNORE player SET network = {network} WHERE tag = {player} AND tag = (SELECT player FROM identity WHERE id = {network})");
        }

        // A device without a valid token gets one of its own, so that those of the player's other devices stay as they are.
        if (store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(token)} AND player = {player}") == null)
        {
            token = NewSecret();
            store.Run($"INSERT INTO token (hash, player) VALUES ({Hash(token)}, {player})");
        }
        string session = NewSecret();
        store.Run($"INSERT INTO session (hash, player) VALUES ({Hash(session)}, {player})");
        long taken = store.Value<long>($"SELECT taken FROM player WHERE tag = {player}");
        return new { usertag = player, token, session, reason = guest == null ? "device" : "facebook", ab = Array.Empty<string>(), taken };
    }

    /// <summary>Moves the social network's identity that another player has logged in with to this one.</summary>
    public static object? LinkService(Call call)
    {
        byte[] token = Hash(call.Text("token"));
        string? network = call.Store.Value<string>($"SELECT id FROM identity WHERE token = {token}");
        if (call.Text("service") != "facebook" || network == null) throw new Refusal("nobody has logged in with this identity");
        call.Store.Run($"UPDATE identity SET player = {call.Player} WHERE id = {network}");
        call.Store.Run($"UPDATE player SET network = NULL WHERE network = {network}");
        call.Store.Run($"UPDATE player SET network = {network} WHERE tag = {call.Player}");
        return null;
    }

    /// <summary>Forgets the player: whoever logs in next, also from the same device, is new.</summary>
    public static object? Remove(Call call)
    {
        Clans.Leave(call.Store, call.Player);
        call.Store.Run($"DELETE FROM player WHERE tag = {call.Player}");
        call.Store.ForgetCopies();
        return null;
    }

    /// <summary>The player whom the "Authorization" header names and proves to be.</summary>
    public static string Find(Store store, Needs needs, string authorization)
    {
        string proof = authorization[(authorization.IndexOf(' ') + 1)..].Trim();
        byte[] hash = Hash(proof);
        string? player = (needs, authorization.Split(' ')[0]) switch
        {
            (Needs.Session or Needs.SessionOrNetwork, "Session") => store.Value<string>($"SELECT player FROM session WHERE hash = {hash}"),
            (Needs.Token, "Bearer") => store.Value<string>($"SELECT player FROM token WHERE hash = {hash}"),
            (Needs.SessionOrNetwork, "Facebook") when proof.LastIndexOf(';') is > 0 and var end => store.Value<string>(
                $"SELECT player FROM identity WHERE id = {proof[(end + 1)..]} AND token = {Hash(proof[..end])}"),
            _ => null,
        };
        return player ?? throw new Refusal("log in again", status: "tokenexpire");
    }

    // What he has earned before he came here counts for no month.
    static string Welcome(Call call)
    {
        if (!call.MayBringNewPlayer()) throw new Refusal("too many new players come from there");
        string player = Tags.New(8);
        long points = Math.Min(call.Number("points"), Saves.MostPoints);
        call.Store.Run($"""
            INSERT INTO player (tag, month, points, points_before, household, came)
            VALUES ({player}, {Chronicle.MonthOf(call.Now)}, {points}, {points}, {call.Household}, {call.Now.ToUnixTimeSeconds()})
            """);
        return player;
    }

    static string NewSecret() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));
}
