using System.Security.Cryptography;
using System.Text;
using Hopreel.Server.Social;
using Hopreel.Server.World;

namespace Hopreel.Server.Door;

/// <summary>
/// Who plays. What proves a player is kept as a hash: whoever reads the file cannot play as somebody else. A computer is known by the secret that it
/// keeps. Its name can be read in the settings, so that leads on only older games, which have nothing else.
/// </summary>
static class Accounts
{
    /// <summary>Names of the social network that a player may bring a day. Who tries out the magic words of others gets nowhere.</summary>
    const int MostNames = 10;

    /// <summary>Of each player. The longest unused go.</summary>
    const int MostTokens = 100, MostSessions = 1000;

    static readonly TimeSpan sessionLength = TimeSpan.FromDays(30);

    /// <summary>Finds the player by the social network's identity, the token or the computer, in this order; else there is a new one.</summary>
    public static object Login(Call call)
    {
        var store = call.Store;
        string tag = call.Text("usertag"), network = call.Text("facebookid"), access = call.Text("facebooktoken");
        if (!network.All(char.IsAsciiDigit) || (network != "" && access == "")) throw new Refusal("facebookid must be a number, and have its token");
        string? proven = store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(call.Text("token"))} AND player = {tag}")
            ?? store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(call.Text("devicesecret"))}");
        string? known = proven ?? store.Value<string>(
            $"SELECT player FROM device WHERE id = {call.Text("deviceid")} AND (awaits_secret OR {call.Text("devicesecret")} = '')");
        // Strangers become somebody before their names are looked up: so a wrong one costs as much as a right one.
        string own = known ?? Welcome(call);
        if (network != "" && !MayBring(call, own, $"{access};{network}")) network = "";
        // Others may know the identity, so it proves nothing without the network's token that came with it last.
        string? guest = network == "" ? null : FindGuest(store, network, access);
        if (known == null && guest != null) store.Run($"DELETE FROM player WHERE tag = {own}");

        var found = call with { Player = guest ?? own };
        if (call.Text("devicesecret") == "") KeepName(found, proven, isNew: known == null);
        // Who has just signed in may yet go on with the game that he has on this computer.
        else if (guest == null || tag == guest || tag == "") KeepSecret(found);
        if (call.Field("country") != null) store.Run($"UPDATE player SET country = {call.Number("country", Players.NoCountry)} WHERE tag = {found.Player}");
        Newcomers.MeetCountrymen(found);
        if (network != "") KeepIdentity(found, network, Hash(access));
        long taken = store.Value<long>($"SELECT taken FROM player WHERE tag = {found.Player}");
        return new
        {
            usertag = found.Player, token = KeepToken(found), session = BeginSession(found), reason = guest == null ? "device" : "facebook",
            ab = Array.Empty<string>(), taken,
        };
    }

    /// <summary>Whether the social network's identity leads to somebody, for who has not signed in with it yet. It counts as brought, as with a login.</summary>
    public static object Knows(Call call)
    {
        string network = call.Text("facebookid"), access = call.Text("facebooktoken");
        // It answers, as a refusal that is thrown would undo that the name has counted.
        return MayBring(call, call.Player, $"{access};{network}")
            ? new { known = FindGuest(call.Store, network, access) != null }
            : Reply.To(new("too many names for today"));
    }

    /// <summary>Moves the social network's identity that another player has logged in with to this one.</summary>
    public static object? LinkService(Call call)
    {
        string access = call.Text("token");
        string? network = call.Store.Value<string>($"SELECT id FROM identity WHERE token = {Hash(access)}");
        // It answers, as a refusal that is thrown would undo that the name has counted.
        if (!MayBring(call, call.Player, $"{access};{network}") || network == null || call.Text("service") != "facebook")
            return Reply.To(new("nobody has logged in with this identity"));
        call.Store.Run($"UPDATE identity SET player = {call.Player} WHERE id = {network}");
        call.Store.Run($"UPDATE player SET network = NULL WHERE network = {network}");
        call.Store.Run($"UPDATE player SET network = {network} WHERE tag = {call.Player}");
        return null;
    }

    /// <summary>Forgets the player: whoever logs in next, also from the same device, is new.</summary>
    public static object? Remove(Call call)
    {
        call.Store.DeleteForGood(records =>
        {
            Clans.Leave(call with { Store = records }, call.Player);
            records.Run($"DELETE FROM player WHERE tag = {call.Player}");
        });
        return null;
    }

    /// <summary>The player whom the "Authorization" header names and proves to be.</summary>
    public static string Find(Store store, Needs needs, string authorization, DateTimeOffset now)
    {
        byte[] hash = Hash(authorization[(authorization.IndexOf(' ') + 1)..].Trim());
        string? player = (needs, authorization.Split(' ')[0]) switch
        {
            (Needs.Session, "Session") => store.Value<string>($"SELECT player FROM session WHERE hash = {hash} AND ends > {now.ToUnixTimeSeconds()}"),
            (Needs.Token, "Bearer") => store.Value<string>($"SELECT player FROM token WHERE hash = {hash}"),
            _ => null,
        };
        return player ?? throw new Refusal("log in again", status: "tokenexpire");
    }

    static string? FindGuest(Store store, string network, string access) =>
        store.Value<string>($"SELECT player FROM identity WHERE id = {network} AND token = {Hash(access)}");

    // What he has earned before he came here counts for no ranking.
    static string Welcome(Call call)
    {
        if (!call.MayBringNewPlayer()) throw new Refusal("too many new players come from there");
        string player = Tags.New(8);
        long points = Math.Min(call.Number("points"), Saves.MostPoints);
        call.Store.Run($"""
            INSERT INTO player (tag, month, points, points_before, brought, household, crowd, came)
            VALUES ({player}, {Chronicle.MonthOf(call.Now)}, {points}, {points}, {points}, {call.Household}, {Households.CrowdOfNewcomer(call)}, {call.Second})
            """);
        return player;
    }

    // From now on the computer's secret finds the player, and its name no more.
    static void KeepSecret(Call call)
    {
        call.Store.Run($"""
            INSERT OR REPLACE INTO token (hash, player, used) VALUES ({Hash(call.Text("devicesecret"))}, {call.Player}, {call.Second})
            """);
        call.Store.Run($"DELETE FROM device WHERE id = {call.Text("deviceid")} AND player = {call.Player}");
    }

    // It leads on nobody with a secret: anybody may come with it first. Nor does it lead to who plays an older game once more, having had a secret.
    static void KeepName(Call call, string? proven, bool isNew)
    {
        if (call.Text("deviceid") is not (not "" and var name)) return;
        if (isNew) call.Store.Run($"""
            INSERT OR IGNORE INTO device SELECT {name}, {call.Player}, 0 WHERE (SELECT count(*) FROM device WHERE player = {call.Player}) < {MostTokens}
            """);
        // To another player, only for who proves to be the one to whom it led.
        else call.Store.Run($"UPDATE device SET player = {call.Player} WHERE id = {name} AND player = {proven}");
    }

    // An identity leads to the first who comes with it. Once he is gone, only who can prove that it is his has it again.
    static void KeepIdentity(Call call, string network, byte[] proof)
    {
        call.Store.Run($"""
            INSERT INTO identity VALUES ({network}, {proof}, {call.Player})
            ON CONFLICT DO UPDATE SET player = excluded.player, token = excluded.token
            WHERE player = excluded.player OR (player IS NULL AND token = excluded.token)
            """);
        call.Store.Run($"""
            UPDATE OR IGNORE player SET network = {network} WHERE tag = {call.Player} AND tag = (SELECT player FROM identity WHERE id = {network})
            """);
    }

    // A computer without a valid one gets one of its own, so that those of the player's others stay as they are.
    static string KeepToken(Call call)
    {
        var (store, now, token) = (call.Store, call.Second, call.Text("token"));
        if (store.Run($"UPDATE token SET used = {now} WHERE hash = {Hash(token)} AND player = {call.Player}") == 0)
        {
            token = NewSecret();
            store.Run($"INSERT INTO token (hash, player, used) VALUES ({Hash(token)}, {call.Player}, {now})");
        }
        store.Run($"""
            DELETE FROM token WHERE player = {call.Player}
            AND hash IN (SELECT hash FROM token WHERE player = {call.Player} ORDER BY used DESC LIMIT -1 OFFSET {MostTokens})
            """);
        return token;
    }

    static string BeginSession(Call call)
    {
        string session = NewSecret();
        call.Store.Run($"""
            DELETE FROM session WHERE player = {call.Player} AND (ends <= {call.Second}
            OR hash IN (SELECT hash FROM session WHERE player = {call.Player} ORDER BY ends DESC LIMIT -1 OFFSET {MostSessions - 1}))
            """);
        call.Store.Run($"INSERT INTO session (hash, player, ends) VALUES ({Hash(session)}, {call.Player}, {(call.Now + sessionLength).ToUnixTimeSeconds()})");
        return session;
    }

    // Each counts once a day, whether it leads to somebody or not.
    static bool MayBring(Call call, string player, string name)
    {
        long day = call.Day;
        call.Store.Run($"DELETE FROM brought WHERE player = {player} AND day <> {day}");
        if (call.Store.Value<long>($"SELECT count(*) FROM brought WHERE player = {player} AND name = {Hash(name)}") > 0) return true;
        return call.MayTryName() && call.Store.Run($"""
            INSERT INTO brought SELECT {player}, {Hash(name)}, {day} WHERE (SELECT count(*) FROM brought WHERE player = {player}) < {MostNames}
            """) > 0;
    }

    static string NewSecret() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));
}
