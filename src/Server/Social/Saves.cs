using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>The server's copies of the players' saves.</summary>
static class Saves
{
    const int UploadConflict = 100,
        MaxLevel = 100_000;

    /// <summary>More points than anybody can earn. The sum for a whole clan still fits into the 32 bits that clients use.</summary>
    public const long MaxPoints = 40_000_000;

    const long MaxValue = 1_000_000_000;

    const int MaxFaces = 1000;

    /// <summary>Neighbours comment if a player has won at least this many coins since the last save, for each carrot that is bet on a line.</summary>
    const int CoinsForGreatWin = 1000;

    /// <summary>If more seconds have passed since the last save, for example because the player was offline, the new one may contain many small wins.</summary>
    const int MaxSecondsForGreatWin = 60;

    /// <summary>The players for whom the operator has enabled the developers' tools, by their tag.</summary>
    static readonly JsonFile<Dictionary<string, Tools>> testers = new("testers.json");

    /// <summary>
    /// Stores a save if it is based on the stored one. Any other save is refused, because it would undo what was played on another computer. The client then
    /// finds out which of the two saves to keep.
    /// </summary>
    public static object Save(Call call)
    {
        if (call.Field("state") is not { ValueKind: JsonValueKind.Object } state)
            throw new Refusal("state must be an object");
        long stored = StoredDate(call);
        if (stored != 0 && call.Number("previous") != stored && StoredState(call) != null)
        {
            // If the save is based on a later one than the stored one, this database has lost that save or never had it. gifts = -1 means that all clan gifts
            // that were bought until then have already been delivered.
            if (call.Number("previous") > stored)
                call.Store.Run($"UPDATE player SET gifts = -1 WHERE tag = {call.Player}");
            // Returns the error instead of throwing it, because an exception would roll back the change to "gifts".
            return Reply.FromRefusal(new("the save is not based on the stored one", UploadConflict));
        }

        long date = Math.Max(call.UnixSeconds, stored + 1);
        call.Store.Run(
            $"""
            INSERT INTO save (player, date, state) VALUES ({call.Player}, {date}, {JsonMarshal.GetRawUtf8Value(state).ToArray()})
            ON CONFLICT DO UPDATE SET date = excluded.date, state = excluded.state
            """
        );
        Grants.MarkReceived(call, Number(state, "progressData", "LastGrant"));
        Payments.MarkReceived(call);
        var before = NeighbourChat.ReadStanding(call);
        Tournaments.SettleFieldsOf(call);
        UpdatePublicValues(call, state);
        ExcludeEarlierRounds(call, state);
        SocialNetwork.RewardInviter(call);
        long greatWin =
            call.UnixSeconds - stored > MaxSecondsForGreatWin ? long.MaxValue : CoinsForGreatWin * Math.Max(1, Number(state, "slotsDataLT", "lineBet"));
        NeighbourChat.CommentOnProgress(call, before, greatWin);
        ClanChat.PostBoughtGifts(call, CountPurchases(state, ClanChat.ProductsWithGift));
        return new { date = AsText(date), ts = AsText(call.UnixMilliseconds) };
    }

    public static object Load(Call call)
    {
        byte[]? state = StoredState(call);
        var tools = testers.ReadOr([], call.Log).GetValueOrDefault(call.Player);
        return new
        {
            state = state == null ? null : new RawJson(state),
            date = state == null ? null : AsText(StoredDate(call)),
            ts = AsText(call.UnixMilliseconds),
            debug = tools?.Debug ?? false,
            qa = tools?.Qa ?? false,
            ld = false,
        };
    }

    public static object GetNews(Call call)
    {
        call.Store.Run($"UPDATE player SET seen = {call.UnixSeconds} WHERE tag = {call.Player}");
        MailDelivery.Deliver(call);
        long mails = Mails.CountUnopened(call),
            requests = Mails.CountUnopened(call, Mails.LifeRequest);
        long newest = call.Store.Value<long>($"SELECT max(id) FROM mail WHERE receiver = {call.Player} AND taken = 0");
        var (clantag, foundertag) = Clans.ClanAndLeaderOf(call);
        return new
        {
            requests,
            gifts = mails - requests,
            newest,
            clan = ClanChat.CountNews(call),
            clantag,
            foundertag,
            payments = Payments.ListPending(call),
            paypage = Payments.CanPay(call),
            saved = StoredDate(call),
            ts = call.UnixMilliseconds,
        };
    }

    /// <summary>
    /// Waits for a while until something has happened that concerns the player, see <see cref="Notifier"/>. The answer also tells a game that was left running
    /// whether the player has continued on another computer.
    /// </summary>
    public static async Task<object> WaitForNews(Call call)
    {
        int rings = await call.Store.Notifier.Wait(call.Player, call.Number("heard")).ConfigureAwait(false);
        return new { rings, saved = await call.Store.InTransaction(() => StoredDate(call)).ConfigureAwait(false) };
    }

    /// <summary>Stores the values of a save that other players see in profiles and lists.</summary>
    static void UpdatePublicValues(Call call, JsonElement state)
    {
        // The time at which the player last had the season pass: now, or the end of the pass's season if that is over.
        long pass = Math.Min(Number(state, "vintoPassData", "PayedVintoPassEndingTime") - 1, call.UnixSeconds);
        var (points, cups, shields) = ProgressLimit.Apply(
            call,
            new(Math.Min(Number(state, "slotsDataLT", "levelPoints"), MaxPoints), Collected(state, "star"), Collected(state, "clan"))
        );
        call.Store.Run(
            $"""
            UPDATE player SET
                level = {Math.Clamp(Number(state, "progressData", "MaxMatch3Level"), 1, MaxLevel)},
                points = {points}, cups = {cups}, shields = {shields},
                stars = {Math.Min(Stars(state), MaxValue)},
                spins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "spin"), MaxValue)},
                wins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "win"), MaxValue)},
                star_wins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "heartx3"), MaxValue)},
                won = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "coinsSpin") + Number(state, "slotsDataLT", "lineCoins"), MaxValue)},
                pass = {Math.Max(pass, 0) * 1000}, avatar = {FaceNumber(state)}
            WHERE tag = {call.Player}
            """
        );
    }

    /// <summary>
    /// Leaves out of the current round of the tournament what the player collected offline in an earlier one. It would count if another member had entered the
    /// player's clan before this save arrived.
    /// </summary>
    static void ExcludeEarlierRounds(Call call, JsonElement state)
    {
        var round = TournamentRound.At(call.Now);
        string tournament = round.IsForClans ? "clan" : "star";
        // The end of the last round in which the game has counted. 0 in saves of older builds.
        long end = Number(state, "tournamentData", tournament, "roundEnd");
        if (end > 0 && end <= round.Begin.ToUnixTimeSeconds())
            call.Store.Run(
                $"""
                UPDATE effort SET start = max(start, {Collected(state, tournament)}) FROM field
                WHERE id = field AND player = {call.Player} AND +round = {round.Number}
                """
            );
    }

    /// <summary>All stars or shields that the player's game has ever counted for a tournament, including those that it has not shown to the player yet.</summary>
    static long Collected(JsonElement state, string tournament) =>
        Math.Min(Number(state, "tournamentData", tournament, "collected") + Number(state, "tournamentData", tournament, "counted"), MaxValue);

    /// <summary>
    /// The number of the face that the player has chosen, or "" if there is none. Numbers without a face are accepted, too, because newer clients may have
    /// more faces.
    /// </summary>
    static string FaceNumber(JsonElement state) =>
        Find(state, "profileData", "avatar") is { ValueKind: JsonValueKind.String } face
        && int.TryParse(face.GetString(), NumberStyles.None, CultureInfo.InvariantCulture, out int number)
        && number is > 0 and < MaxFaces
            ? AsText(number)
            : "";

    /// <summary>The player's stars, which are the currency of type 0.</summary>
    static long Stars(JsonElement state) =>
        Find(state, "progressData", "Currencys") is { ValueKind: JsonValueKind.Array } balances
            ? Number(balances.EnumerateArray().FirstOrDefault(static balance => Find(balance, "type") != null && Number(balance, "type") == 0), "value")
            : 0;

    static long CountPurchases(JsonElement state, string[] keys) =>
        Find(state, "iapData", "IAPHistory", "_itemsList") is { ValueKind: JsonValueKind.Array } purchases
            ? purchases
                .EnumerateArray()
                .Where(item => Find(item, "ProductKey") is { ValueKind: JsonValueKind.String } key && keys.Contains(key.GetString()))
                .Sum(static item => Math.Min(Number(item, "PurchaseCount"), MaxValue))
            : 0;

    /// <summary>The number at this path of the save, or 0 if there is no number.</summary>
    static long Number(JsonElement state, params ReadOnlySpan<string> path) =>
        Find(state, path) is { ValueKind: JsonValueKind.Number } value && value.TryGetDouble(out double number) ? (long)Math.Clamp(number, 0, 1L << 53) : 0;

    static JsonElement? Find(JsonElement state, params ReadOnlySpan<string> path)
    {
        foreach (string name in path)
            if (state.ValueKind != JsonValueKind.Object || !state.TryGetProperty(name, out state))
                return null;
        return state;
    }

    /// <summary>
    /// The stored save. Null if there is none, or if it is corrupt: it can then be replaced. Otherwise, the player could never play online again.
    /// </summary>
    static byte[]? StoredState(Call call)
    {
        // Converts the save to a blob, because a save that was edited with SQLite's JSON functions is stored as text.
        byte[]? state = call.Store.Value<byte[]>($"SELECT CAST(state AS BLOB) FROM save WHERE player = {call.Player}");
        if (state == null)
            return null;
        try
        {
            using var whole = JsonDocument.Parse(state);
            return state;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    static long StoredDate(Call call) => call.Store.Value<long>($"SELECT date FROM save WHERE player = {call.Player}");

    static string AsText(long number) => number.ToString(CultureInfo.InvariantCulture);

    sealed record Tools(bool Debug = false, bool Qa = false);
}
