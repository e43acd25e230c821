namespace Hopreel.Server.World;

/// <summary>Nobody plays alone: whoever comes finds others of his country, and friends.</summary>
static class Newcomers
{
    /// <summary>The first friend earns at least so many points a day, and each other at least twice as many as the one before: that makes five.</summary>
    const double LeastPointsADay = 20;

    /// <summary>Among so many there is always one for each.</summary>
    const int Candidates = 100;

    /// <summary>The first from a country in which nobody lives brings its people with him.</summary>
    public static void MeetCountrymen(Call call)
    {
        long country = call.Store.Value<long>($"SELECT country FROM player WHERE tag = {call.Player}");
        var settlers = Neighbours.SettlersIn((int)country);
        if (settlers is [var first, ..] && call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {first.Tag}") == null)
            Chronicle.Write(call.Store, call.Now, settlers);
    }

    /// <summary>
    /// Whoever has signed in to the social network finds friends. However much he plays, one is ahead of him in the month's ranking, and one behind.
    /// They have him among theirs from then on, whomever he makes friends with or parts with: so it happens once.
    /// </summary>
    public static void MeetFriends(Call call)
    {
        if (call.Store.Value<long>($"""
            SELECT network IS NULL OR EXISTS (SELECT * FROM follow JOIN neighbour ON neighbour.tag = follow.player WHERE followed = player.tag)
            FROM player WHERE tag = {call.Player}
            """) != 0) return;
        foreach (var friend in call.Store.All($"SELECT tag, nick, country FROM neighbour ORDER BY random() LIMIT {Candidates}", Neighbour.Read)
            .Where(static one => one.PointsADay >= LeastPointsADay).DistinctBy(static one => (int)Math.Log2(one.PointsADay / LeastPointsADay)))
            call.Store.Run($"INSERT OR IGNORE INTO follow VALUES ({call.Player}, {friend.Tag}), ({friend.Tag}, {call.Player})");
    }
}
