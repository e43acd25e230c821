using System.Runtime.InteropServices;

namespace Hopreel.Server;

/// <summary>What games tell of how they are played. It stays here for a while, and goes with the player.</summary>
static class Analytics
{
    /// <summary>Nobody's play has more to tell, and no event is longer, in bytes. The rest is heard, so that games let go of it, and forgotten.</summary>
    const int MostADay = 2000, Longest = 2000;

    /// <summary>What it is called, and by which id it is known: both stand there once more.</summary>
    const int LongestName = 100;

    /// <summary>tools/play.sql looks at the last two weeks, and at whoever has not come back since.</summary>
    const int DaysKept = 60;

    /// <summary>Keeps events in the order in which they happened. One whose answer was lost comes again, and counts once.</summary>
    public static object? Upload(Call call)
    {
        long today = call.Day;
        long known = call.Store.Value<long>($"SELECT count(*) FROM event WHERE day = {today} AND player = {call.Player}");
        var events = call.Objects("events").ToList();
        bool isHeard = call.MayReport(events.Count);
        foreach (var happened in events)
        {
            string id = happened.Text("id"), name = happened.Text("event");
            if (isHeard && known < MostADay && id.Length + name.Length <= LongestName && JsonMarshal.GetRawUtf8Value(happened.Body).Length <= Longest)
                known += call.Store.Run($"""
                    INSERT OR IGNORE INTO event (player, id, name, content, day) VALUES ({call.Player}, {id}, {name}, {happened.Body.GetRawText()}, {today})
                    """);
        }
        // More go than come, whosever they are, so none pile up and nobody waits for a large cleaning.
        call.Store.Run($"DELETE FROM event WHERE number IN (SELECT number FROM event WHERE day < {today - DaysKept} LIMIT {2 * events.Count})");
        return null;
    }
}
