using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;

namespace Hopreel.Server;

/// <summary>Analytics events that clients send. They are kept for <see cref="DaysKept"/> days, and are deleted together with their player.</summary>
static class Analytics
{
    /// <summary>
    /// The events of this many players are stored if the operator sets no other limit. That is enough to see how the game is played, and takes up to 20 GB.
    /// </summary>
    public const int DefaultMaxPlayers = 2000;

    /// <summary>
    /// How many events are stored per player and day. Normal play stays below this limit. Further events are accepted but not stored, so that clients stop
    /// sending them.
    /// </summary>
    const int MaxEventsPerDay = 2000;

    /// <summary>
    /// The largest event that is stored. Normal events are smaller. Larger ones are accepted but not stored, so that clients stop sending them.
    /// </summary>
    const int MaxEventBytes = 2000;

    /// <summary>
    /// Events are deleted after this many days. This is long enough for tools/play.sql, which reports on the last two weeks
    /// and on players who have been away for longer than a week.
    /// </summary>
    const int DaysKept = 60;

    /// <summary>Stores an event, unless it is beyond the limits. If a client sends it again because the response got lost, it is stored only once.</summary>
    /// <returns>The event's ID. It tells clients that this server recognises repeated events.</returns>
    public static object Upload(Call call)
    {
        string id = call.Text("id");
        long today = call.UnixDay;
        // Each event deletes up to two expired ones, whichever players they belong to. So expired events never pile up, and no request has to wait for a large
        // clean-up.
        call.Store.Run($"DELETE FROM event WHERE number IN (SELECT number FROM event WHERE day < {today - DaysKept} LIMIT 2)");
        // Games of earlier builds send their events in another form, which has no name here and is not stored.
        if (JsonMarshal.GetRawUtf8Value(call.Body).Length > MaxEventBytes || call.Text("eventname") == "" || !IsRecorded(call) || !call.AllowEvent())
            return id;
        call.Store.Run(
            $"""
            INSERT OR IGNORE INTO event (player, id, name, content, day)
            SELECT {call.Player}, {id}, {call.Text("eventname")}, {ReadParameters(call).ToJsonString()}, {today}
            WHERE (SELECT count(*) FROM event WHERE day = {today} AND player = {call.Player}) < {MaxEventsPerDay}
            """
        );
        return id;
    }

    // Clients send the parameters as three texts, such as "spin:7,win:2", by the type of their values.
    static JsonObject ReadParameters(Call call)
    {
        var parameters = new JsonObject();
        foreach (string type in (string[])["stringmap", "longmap", "doublemap"])
        foreach (string parameter in call.Text(type).Split(','))
            if (parameter.Split(':', 2) is [var name, var value])
                parameters[name] =
                    type != "stringmap" && decimal.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out decimal number) ? number : value;
        return parameters;
    }

    // Whether the events of this player are stored. If there are more players than the limit, these are the players whose tags come first in the alphabet:
    // tags are random, and the players stay the same from day to day. Neighbours (simulated players) and players who have left do not count.
    static bool IsRecorded(Call call)
    {
        long earliest = call.UnixSeconds - DaysKept * Call.SecondsPerDay;
        var others = call.Lists.Get(call, "first player without events", () =>
            call.Store.All($"SELECT tag FROM player WHERE came > 0 AND seen > {earliest} ORDER BY tag LIMIT 1 OFFSET {call.MaxPlayersWithEvents}", static row =>
                row.GetString(0)
            )
        );
        return call.MaxPlayersWithEvents > 0 && (others is not [var first] || string.CompareOrdinal(call.Player, first) < 0);
    }
}
