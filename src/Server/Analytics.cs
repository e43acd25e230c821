namespace Hopreel.Server;

/// <summary>What games tell of how they are played. It stays here, and goes with the player.</summary>
static class Analytics
{
    /// <summary>Keeps events in the order in which they happened. One whose answer was lost comes again, and counts once.</summary>
    public static object? Upload(Call call)
    {
        foreach (var happened in call.Objects("events"))
        {
            call.Store.Run($"""
                INSERT OR IGNORE INTO event (player, id, name, content)
                VALUES ({call.Player}, {happened.Text("id")}, {happened.Text("event")}, {happened.Body.GetRawText()})
                """);
        }
        return null;
    }
}
