/*
 * Stores one save per player, hands it back, and answers how much mail waits for him. The date
 * links the calls: Load and Save give it out, and the next Save must bring it back as previous, or
 * it is refused before anything is written. From an accepted save the server also reads the last
 * grant and the level.
 */
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json;
using Hopreel.Server.Social;

namespace Hopreel.Server.Records;

/// <summary>The copy of a player's save.</summary>
static class Saves
{
    const int DoesNotFollow = 100, HighestLevel = 100_000;

    /// <summary>Takes a save that follows the stored one. Any other would undo what was played elsewhere: the game then asks the player.</summary>
    public static object Save(Call call)
    {
        if (call.Field("state") is not { ValueKind: JsonValueKind.Object } state) throw new Refusal("state must be an object");
        long stored = StoredDate(call);
        // With 1000 stored, a previous of 1000 passes and 900 is refused. 0 stands for no save
        // yet, so a first one needs no previous.
        if (stored != 0 && call.Number("previous") != stored) throw new Refusal("the save does not follow the stored one", DoesNotFollow);

        // Dates must grow, or two saves would look alike to the check above: with 1000 stored,
        // another save in second 1000 gets 1001, also if the clock was set back.
        long date = Math.Max(call.Now.ToUnixTimeSeconds(), stored + 1);
        // The bytes are kept as they came, not written anew.
        call.Store.Run($"""
            INSERT INTO save (player, date, state) VALUES ({call.Player}, {date}, {JsonMarshal.GetRawUtf8Value(state).ToArray()})
            ON CONFLICT DO UPDATE SET date = excluded.date, state = excluded.state
            """);
        Grants.Settle(call, Progress(state, "LastGrant"));
        // A save without a level counts as 0 and becomes 1; 250000 becomes 100000.
        long level = Math.Clamp(Progress(state, "MaxMatch3Level"), 1, HighestLevel);
        call.Store.Run($"UPDATE player SET level = {level} WHERE tag = {call.Player} AND level <> {level}");
        return new { date = AsText(date), ts = AsText(call.Now.ToUnixTimeMilliseconds()) };
    }

    public static object Load(Call call)
    {
        byte[]? state = call.Store.Value<byte[]>($"SELECT state FROM save WHERE player = {call.Player}");
        return new
        {
            state = state == null ? null : new RawJson(state),
            date = state == null ? null : AsText(StoredDate(call)),
            ts = AsText(call.Now.ToUnixTimeMilliseconds()),
            debug = false,
            qa = false,
            ld = false,
        };
    }

    public static object Check(Call call)
    {
        call.Store.Run($"UPDATE player SET seen = {call.Now.ToUnixTimeSeconds()} WHERE tag = {call.Player}");
        // The first count includes the requests: 5 waiting, 2 of them requests, leave 3 gifts.
        long mails = Mails.Waiting(call), requests = Mails.Waiting(call, Mails.LifeRequest);
        return new { requests, gifts = mails - requests, payments = Array.Empty<object>(), ts = call.Now.ToUnixTimeMilliseconds() };
    }

    /// <summary>What the server reads of a save. 0 if it does not say.</summary>
    static long Progress(JsonElement state, string name) =>
        state.TryGetProperty("progressData", out var progress) && progress.ValueKind == JsonValueKind.Object
        && progress.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out long number) ? number : 0;

    static long StoredDate(Call call) => call.Store.Value<long>($"SELECT date FROM save WHERE player = {call.Player}");

    static string AsText(long number) => number.ToString(CultureInfo.InvariantCulture);
}
