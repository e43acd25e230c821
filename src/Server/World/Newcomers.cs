namespace Hopreel.Server.World;

/// <summary>Nobody plays alone: whoever comes finds others of his country, and friends.</summary>
static class Newcomers
{
    const int FriendsAtFirst = 5;

    /// <summary>The first from a country in which nobody lives brings its people with him.</summary>
    public static void MeetCountrymen(Call call)
    {
        long country = call.Store.Value<long>($"SELECT country FROM player WHERE tag = {call.Player}");
        var settlers = Neighbours.SettlersIn((int)country);
        if (settlers is [var first, ..] && call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {first.Tag}") == null)
            Chronicle.Write(call.Store, call.Now, settlers);
    }

    /// <summary>
    /// Whoever has signed in to the social network finds friends of his own level. They have him among theirs from then on, whomever he
    /// makes friends with or parts with: so it happens once.
    /// </summary>
    public static void MeetFriends(Call call)
    {
        if (call.Store.Value<long>($"""
            SELECT network IS NULL OR EXISTS (SELECT * FROM follow JOIN neighbour ON neighbour.tag = follow.player WHERE followed = player.tag)
            FROM player WHERE tag = {call.Player}
            """) != 0) return;
        foreach (string friend in call.Store.All($"""
            SELECT tag FROM neighbour ORDER BY abs(level - (SELECT level FROM player WHERE tag = {call.Player})), random() LIMIT {FriendsAtFirst}
            """, static row => row.GetString(0)))
            call.Store.Run($"INSERT OR IGNORE INTO follow VALUES ({call.Player}, {friend}), ({friend}, {call.Player})");
    }
}
