using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;
using Hopreel.Server.World;

namespace Hopreel.Server.Social;

/// <summary>The copy of a player's save.</summary>
static class Saves
{
    const int DoesNotFollow = 100, HighestLevel = 100_000;

    /// <summary>More than anybody can earn, and so few that games can count those of a whole clan.</summary>
    public const long MostPoints = 40_000_000;

    const long Most = 1_000_000_000;

    const int MostFaces = 1000;

    /// <summary>For each carrot on a line.</summary>
    const int CoinsOfGreatWin = 1000;

    /// <summary>Takes a save that follows the stored one. Any other would undo what was played elsewhere: the game then asks the player.</summary>
    public static object Save(Call call)
    {
        if (call.Field("state") is not { ValueKind: JsonValueKind.Object } state) throw new Refusal("state must be an object");
        long stored = StoredDate(call);
        if (stored != 0 && call.Number("previous") != stored && StoredState(call) != null)
        {
            // It follows one that these records have lost, or never had: what was bought until then lies in the clan already.
            if (call.Number("previous") > stored) call.Store.Run($"UPDATE player SET gifts = -1 WHERE tag = {call.Player}");
            // An answer: what is thrown would undo that.
            return Reply.To(new("the save does not follow the stored one", DoesNotFollow));
        }

        long date = Math.Max(call.Second, stored + 1);
        call.Store.Run($"""
            INSERT INTO save (player, date, state) VALUES ({call.Player}, {date}, {JsonMarshal.GetRawUtf8Value(state).ToArray()})
            ON CONFLICT DO UPDATE SET date = excluded.date, state = excluded.state
            """);
        Grants.Settle(call, Number(state, "progressData", "LastGrant"));
        Payments.Settle(call);
        var before = ClanTalk.See(call);
        ShowOthers(call, state);
        Network.ThankInviter(call);
        ClanTalk.Comment(call, before, greatWin: CoinsOfGreatWin * Math.Max(1, Number(state, "slotsDataLT", "lineBet")));
        ClanChat.LeaveGifts(call, CountPurchases(state, ClanChat.GiftsForAll));
        return new { date = AsText(date), ts = AsText(call.Millisecond) };
    }

    public static object Load(Call call)
    {
        byte[]? state = StoredState(call);
        return new
        {
            state = state == null ? null : new RawJson(state),
            date = state == null ? null : AsText(StoredDate(call)),
            ts = AsText(call.Millisecond),
            debug = false,
            qa = false,
            ld = false,
        };
    }

    public static object Check(Call call)
    {
        call.Store.Run($"UPDATE player SET seen = {call.Second} WHERE tag = {call.Player}");
        Post.Deliver(call);
        long mails = Mails.Waiting(call), requests = Mails.Waiting(call, Mails.LifeRequest);
        long newest = call.Store.Value<long>($"SELECT max(id) FROM mail WHERE receiver = {call.Player} AND taken = 0");
        var (clantag, foundertag) = Clans.TentOf(call);
        return new
        {
            requests, gifts = mails - requests, newest, clan = ClanChat.CountNews(call), clantag, foundertag,
            payments = Payments.Open(call), paypage = Payments.AreTaken(call), saved = StoredDate(call), ts = call.Millisecond,
        };
    }

    /// <summary>Answers as soon as somebody has something for the player.</summary>
    public static async Task<object> Listen(Call call) => new { rings = await call.Store.Bell.Wait(call.Player, call.Number("heard")).ConfigureAwait(false) };

    /// <summary>Notes what profiles and lists tell of the player.</summary>
    static void ShowOthers(Call call, JsonElement state)
    {
        // A pass is valid until its season ends: he has it now, or had it until then.
        long pass = Math.Min(Number(state, "vintoPassData", "PayedVintoPassEndingTime") - 1, call.Second);
        var (points, cups, shields) = BestPlay.Show(
            call, new(Math.Min(Number(state, "slotsDataLT", "levelPoints"), MostPoints), Collected(state, "star"), Collected(state, "clan")));
        call.Store.Run($"""
            UPDATE player SET
                level = {Math.Clamp(Number(state, "progressData", "MaxMatch3Level"), 1, HighestLevel)},
                points = {points}, cups = {cups}, shields = {shields},
                stars = {Math.Min(Stars(state), Most)},
                spins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "spin"), Most)},
                wins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "win"), Most)},
                star_wins = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "heartx3"), Most)},
                won = {Math.Min(Number(state, "slotsDataLT", "slotMachine", "coinsSpin") + Number(state, "slotsDataLT", "lineCoins"), Most)},
                pass = {Math.Max(pass, 0) * 1000}, avatar = {Face(state)}
            WHERE tag = {call.Player}
            """);
    }

    /// <summary>All that ever counted for a tournament, also what the player has not seen arrive yet.</summary>
    static long Collected(JsonElement state, string tournament) =>
        Math.Min(Number(state, "tournamentData", tournament, "collected") + Number(state, "tournamentData", tournament, "counted"), Most);

    /// <summary>Games know which faces there are: newer ones may have more.</summary>
    static string Face(JsonElement state) =>
        Find(state, "profileData", "avatar") is { ValueKind: JsonValueKind.String } face
        && int.TryParse(face.GetString(), NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number is > 0 and < MostFaces ? AsText(number) : "";

    /// <summary>The first of the currencies.</summary>
    static long Stars(JsonElement state) =>
        Find(state, "progressData", "Currencys") is { ValueKind: JsonValueKind.Array } balances
            ? Number(balances.EnumerateArray().FirstOrDefault(static balance => Find(balance, "type") != null && Number(balance, "type") == 0), "value")
            : 0;

    static long CountPurchases(JsonElement state, string[] keys) =>
        Find(state, "iapData", "IAPHistory", "_itemsList") is { ValueKind: JsonValueKind.Array } purchases
            ? purchases.EnumerateArray().Where(item => Find(item, "ProductKey") is { ValueKind: JsonValueKind.String } key && keys.Contains(key.GetString()))
                .Sum(static item => Math.Min(Number(item, "PurchaseCount"), Most))
            : 0;

    /// <summary>0 if the save does not say, or nonsense.</summary>
    static long Number(JsonElement state, params ReadOnlySpan<string> path) =>
        Find(state, path) is { ValueKind: JsonValueKind.Number } value && value.TryGetDouble(out double number) ? (long)Math.Clamp(number, 0, 1L << 53) : 0;

    static JsonElement? Find(JsonElement state, params ReadOnlySpan<string> path)
    {
        foreach (string name in path)
            if (state.ValueKind != JsonValueKind.Object || !state.TryGetProperty(name, out state)) return null;
        return state;
    }

    /// <summary>Null also for one that damage has made unreadable: it would keep its player away for ever.</summary>
    static byte[]? StoredState(Call call)
    {
        byte[]? state = call.Store.Value<byte[]>($"SELECT state FROM save WHERE player = {call.Player}");
        if (state == null) return null;
        try
        {
            using var whole = JsonDocument.Parse(state);
            return state;
        }
        catch (JsonException) { return null; }
    }

    static long StoredDate(Call call) => call.Store.Value<long>($"SELECT date FROM save WHERE player = {call.Player}");

    static string AsText(long number) => number.ToString(CultureInfo.InvariantCulture);
}
