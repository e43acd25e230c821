using System.Runtime.InteropServices;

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
    /// An event whose id and name together have more characters than this is not stored. Both are stored twice: in the event's content and in columns of their
    /// own.
    /// </summary>
    const int MaxNameLength = 100;

    /// <summary>
    /// Events are deleted after this many days. This is long enough for tools/play.sql, which reports on the last two weeks
    /// and on players who have been away for longer than a week.
    /// </summary>
    const int DaysKept = 60;

    /// <summary>
    /// Stores the events of the request, except those beyond the limits. If a client sends an event again because the response got lost, the event is stored
    /// only once.
    /// </summary>
    public static object? Upload(Call call)
    {
        long today = call.UnixDay;
        long storedToday = call.Store.Value<long>($"SELECT count(*) FROM event WHERE day = {today} AND player = {call.Player}");
        var events = call.Objects("events").ToList();
        bool isWithinLimit = IsRecorded(call) && call.AllowEvents(events.Count);
        foreach (var happened in events)
        {
            string id = happened.Text("id"),
                name = happened.Text("event");
            if (
                isWithinLimit
                && storedToday < MaxEventsPerDay
                && id.Length + name.Length <= MaxNameLength
                && JsonMarshal.GetRawUtf8Value(happened.Body).Length <= MaxEventBytes
            )
                storedToday += call.Store.Run(
                    $"""
                    INSERT OR IGNORE INTO event (player, id, name, content, day) VALUES ({call.Player}, {id}, {name}, {happened.Body.GetRawText()}, {today})
                    """
                );
        }
        // Each upload deletes up to twice as many expired events as it contains, whichever players they belong to. So expired events never pile up, and no
        // request has to wait for a large clean-up.
        call.Store.Run($"DELETE FROM event WHERE number IN (SELECT number FROM event WHERE day < {today - DaysKept} LIMIT {2 * events.Count})");
        return null;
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
