using System.Security.Cryptography;
using System.Text;
using Hopreel.Server.Simulation;
using Hopreel.Server.Social;

namespace Hopreel.Server.Access;

/// <summary>
/// Logs players in. A player is found by a social-network identity, by the token that the server gave them, or by the secret that their computer keeps. The
/// database contains only hashes of all tokens and secrets, so that nobody who reads it can play as somebody else. Clients also send a device id, but it
/// proves nothing, because the game's settings show it.
/// </summary>
static class Accounts
{
    /// <summary>How many social-network identities that belong to nobody a player may try per day. Limits guessing other players' passwords.</summary>
    const int MaxUnknownIdentitiesPerDay = 30;

    /// <summary>How many tokens each player can have. If there are more, the least recently used are deleted.</summary>
    const int MaxTokens = 100;

    /// <summary>How many sessions each player can have. If there are more, the oldest are deleted.</summary>
    const int MaxSessions = 1000;

    static readonly TimeSpan sessionLength = TimeSpan.FromDays(30);

    /// <summary>
    /// Finds the player by social-network identity, token or device secret, in this order. If none is known, creates a new player.
    /// </summary>
    public static object Login(Call call)
    {
        var store = call.Store;
        string tag = call.Text("usertag"),
            networkId = call.Text("facebookid"),
            networkToken = call.Text("facebooktoken");
        if (!networkId.All(char.IsAsciiDigit) || (networkId != "" && networkToken == ""))
            throw new Refusal("facebookid must be a number, and needs facebooktoken");
        string? knownPlayer = store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(call.Text("token"))} AND player = {tag}")
            ?? store.Value<string>($"SELECT player FROM token WHERE hash = {Hash(call.Text("devicesecret"))}");
        // A game with a name opens only with that name. A copy of it in which nobody had signed in belongs to a player of its own from then on.
        bool isNameless = call.Flag("nameless");
        if (isNameless && knownPlayer != null && HasIdentity(store, knownPlayer) && FindByIdentity(store, networkId, networkToken) != knownPlayer)
            knownPlayer = null;
        // Checked before the identity is looked up. Otherwise, games that must wait until they can get a player would use up all tries of their address.
        if (knownPlayer == null && !call.AllowNewPlayers(0))
            throw new Refusal("too many new players from this address");
        string? identityPlayer = networkId == "" ? null : TryIdentity(call, knownPlayer, networkId, networkToken);
        var playerCall = call with { Player = identityPlayer ?? knownPlayer ?? CreatePlayer(call) };
        if (call.Text("devicesecret") != "")
            SaveDeviceSecret(playerCall);
        if (call.Field("country") != null)
            store.Run($"UPDATE player SET country = {call.Number("country", Players.NoCountry)} WHERE tag = {playerCall.Player}");
        Newcomers.CreateCountryNeighbours(playerCall);
        if (networkId != "")
        {
            // The player has just signed in. All their computers log in again, and those that have a copy without the name become players of their own.
            if (isNameless)
                store.Run($"DELETE FROM session WHERE player = {playerCall.Player}");
            SaveIdentity(playerCall, networkId, Hash(networkToken));
        }
        long taken = store.Value<long>($"SELECT taken FROM player WHERE tag = {playerCall.Player}");
        return new
        {
            usertag = playerCall.Player,
            token = RenewToken(playerCall),
            session = CreateSession(playerCall),
            reason = identityPlayer == null ? "device" : "facebook",
            ab = Array.Empty<string>(),
            taken,
        };
    }

    /// <summary>
    /// Tells a player who has not signed in yet whose a social-network identity is, and returns that player's save. Counts towards the limit of tries, like a
    /// login with the identity.
    /// </summary>
    public static object IsIdentityKnown(Call call)
    {
        string networkId = call.Text("facebookid"),
            networkToken = call.Text("facebooktoken");
        string? player = TryIdentity(call, call.Player, networkId, networkToken);
        return new
        {
            known = player != null,
            usertag = player ?? "",
            game = player == null ? null : Saves.Load(call with { Player = player }),
        };
    }

    /// <summary>
    /// Moves a social-network identity from its current player to the caller. Somebody must have logged in with the identity before. The caller's sessions end
    /// only when they log in with it: if the response is lost, their game can still find out that it has the name, as long as it stays connected.
    /// </summary>
    public static object? LinkService(Call call)
    {
        if (call.Flag("nameless") && HasIdentity(call.Store, call.Player))
            throw new Refusal("somebody has signed in on a copy of this game: log in again");
        string networkToken = call.Text("token");
        string? networkId = call.Store.Value<string>($"SELECT id FROM identity WHERE token = {Hash(networkToken)}");
        TryIdentity(call, call.Player, networkId ?? "", networkToken);
        // Returns the error instead of throwing it, because an exception would undo the counting of this try.
        if (networkId == null || call.Text("service") != "facebook")
            return Reply.FromRefusal(new("nobody has logged in with this identity"));
        call.Store.Run($"UPDATE identity SET player = {call.Player} WHERE id = {networkId}");
        call.Store.Run($"UPDATE player SET network = NULL WHERE network = {networkId}");
        call.Store.Run($"UPDATE player SET network = {networkId} WHERE tag = {call.Player}");
        return null;
    }

    /// <summary>
    /// Deletes the caller's player for good. The next login, even from the same computer, creates a new one. If other identities lead to the player, only takes
    /// away the one with which the caller has signed in, because friends who shared a computer with an earlier build may have this game in common.
    /// </summary>
    public static object? Remove(Call call)
    {
        string networkId = call.Text("facebookid");
        call.Store.Run($"UPDATE identity SET player = NULL WHERE id = {networkId} AND player = {call.Player}");
        call.Store.Run($"UPDATE player SET network = NULL WHERE network = {networkId} AND tag = {call.Player}");
        if (HasIdentity(call.Store, call.Player))
            return null;
        call.Store.DeletePermanently(database =>
        {
            Clans.Leave(call with { Store = database }, call.Player);
            Tournaments.KeepClanScores(call with { Store = database });
            database.Run($"DELETE FROM player WHERE tag = {call.Player}");
        });
        call.Lists.Clear();
        return null;
    }

    /// <summary>Returns the player to whom the session or token in the "Authorization" header belongs.</summary>
    public static string Authenticate(Store store, Needs needs, string authorization, DateTimeOffset now)
    {
        // Allows no further spaces, because RequestHandler remembers each header that is accepted.
        byte[] hash = Hash(authorization[(authorization.IndexOf(' ') + 1)..]);
        string? player = (needs, authorization.Split(' ')[0]) switch
        {
            (Needs.Session, "Session") => store.Value<string>($"SELECT player FROM session WHERE hash = {hash} AND ends > {now.ToUnixTimeSeconds()}"),
            (Needs.Token, "Bearer") => store.Value<string>($"SELECT player FROM token WHERE hash = {hash}"),
            _ => null,
        };
        return player ?? throw new Refusal("the session or token is not valid: log in again", status: "tokenexpire");
    }

    static string? FindByIdentity(Store store, string networkId, string networkToken) =>
        store.Value<string>($"SELECT player FROM identity WHERE id = {networkId} AND token = {Hash(networkToken)}");

    static bool HasIdentity(Store store, string player) => store.Value<long>($"SELECT EXISTS (SELECT * FROM identity WHERE player = {player})") != 0;

    // Creates a player. The points that they earned before they came to this server do not count in its rankings.
    static string CreatePlayer(Call call)
    {
        if (!call.AllowNewPlayers(1))
            throw new Refusal("too many new players from this address");
        string player = Tags.New(8);
        long points = Math.Min(call.Number("points"), Saves.MaxPoints);
        string crowd = AddressGroups.CrowdOfNewcomer(call);
        call.Store.Run(
            $"""
            INSERT INTO player (tag, month, points, points_before, brought, household, crowd, came)
            VALUES ({player}, {SimulatedWorld.MonthOf(call.Now)}, {points}, {points}, {points}, {call.AddressHash}, {crowd}, {call.UnixSeconds})
            """
        );
        return player;
    }

    // Makes the device secret find the player from now on.
    static void SaveDeviceSecret(Call call) =>
        call.Store.Run(
            $"""
            INSERT OR REPLACE INTO token (hash, player, used) VALUES ({Hash(call.Text("devicesecret"))}, {call.Player}, {call.UnixSeconds})
            """
        );

    // Links the identity to the player who has logged in with it, unless it belongs to another player. If its player was deleted, only a login with the same
    // network token can claim it.
    static void SaveIdentity(Call call, string networkId, byte[] tokenHash)
    {
        call.Store.Run(
            $"""
            INSERT INTO identity (id, token, player) VALUES ({networkId}, {tokenHash}, {call.Player})
            ON CONFLICT DO UPDATE SET player = excluded.player, token = excluded.token
            WHERE player = excluded.player OR (player IS NULL AND token = excluded.token)
            """
        );
        call.Store.Run(
            $"""
            UPDATE OR IGNORE player SET network = {networkId} WHERE tag = {call.Player} AND tag = (SELECT player FROM identity WHERE id = {networkId})
            """
        );
    }

    // Returns the caller's token if it is valid, or else a new one. The tokens of the player's other computers stay valid.
    static string RenewToken(Call call)
    {
        var (store, now, token) = (call.Store, call.UnixSeconds, call.Text("token"));
        if (store.Run($"UPDATE token SET used = {now} WHERE hash = {Hash(token)} AND player = {call.Player}") == 0)
        {
            token = NewSecret();
            store.Run($"INSERT INTO token (hash, player, used) VALUES ({Hash(token)}, {call.Player}, {now})");
        }
        store.Run(
            $"""
            DELETE FROM token WHERE player = {call.Player}
            AND hash IN (SELECT hash FROM token WHERE player = {call.Player} ORDER BY used DESC LIMIT -1 OFFSET {MaxTokens})
            """
        );
        return token;
    }

    static string CreateSession(Call call)
    {
        string session = NewSecret();
        call.Store.Run(
            $"""
            DELETE FROM session WHERE player = {call.Player} AND (ends <= {call.UnixSeconds}
            OR hash IN (SELECT hash FROM session WHERE player = {call.Player} ORDER BY ends DESC LIMIT -1 OFFSET {MaxSessions - 1}))
            """
        );
        call.Store.Run($"INSERT INTO session (hash, player, ends) VALUES ({Hash(session)}, {call.Player}, {(call.Now + sessionLength).ToUnixTimeSeconds()})");
        return session;
    }

    // Returns the player to whom an identity belongs. Null if it belongs to nobody: then, the try counts, once a day for each identity. After too many such tries,
    // the caller can find no identity any more, because they may be guessing the password of another player.
    static string? TryIdentity(Call call, string? caller, string networkId, string networkToken)
    {
        string? player = FindByIdentity(call.Store, networkId, networkToken);
        if (player != null && player == caller)
            return player;
        byte[] hash = Hash($"{networkToken};{networkId}");
        call.Store.Run($"DELETE FROM brought WHERE player = {caller} AND day <> {call.UnixDay}");
        if (call.Store.Value<long>($"SELECT count(*) FROM brought WHERE player = {caller} AND name = {hash}") > 0)
            return player;
        bool isAllowed = call.Store.Value<long>($"SELECT count(*) FROM brought WHERE player = {caller}") < MaxUnknownIdentitiesPerDay;
        if (!isAllowed || !call.AllowIdentityAttempt(player != null))
            throw new Refusal("too many social-network identities tried today");
        if (player == null && caller != null)
            call.Store.Run($"INSERT INTO brought (player, name, day) VALUES ({caller}, {hash}, {call.UnixDay})");
        return player;
    }

    static string NewSecret() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));
}
