namespace Hopreel.Server.Simulation;

/// <summary>Gives new players company: neighbours (simulated players) from their country, and neighbours from anywhere as friends.</summary>
static class Newcomers
{
    /// <summary>
    /// How many points per day a neighbour must earn to become a new player's friend. The friends have different strengths: the first earns less than twice
    /// this number, the second between two and four times, the third between four and eight times, and so on. That makes five friends.
    /// </summary>
    const double MinPointsPerDay = 20;

    /// <summary>From how many random neighbours a new player's friends are chosen. Enough to find a friend of each strength.</summary>
    const int Candidates = 100;

    /// <summary>Creates the neighbours of the player's country, if the country has none yet.</summary>
    public static void CreateCountryNeighbours(Call call)
    {
        long country = call.Store.Value<long>($"SELECT country FROM player WHERE tag = {call.Player}");
        var neighbours = Neighbours.AddedFor((int)country);
        if (neighbours is [var first, ..] && call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {first.Tag}") == null)
            SimulatedWorld.SaveNeighbours(call.Store, call.Now, neighbours);
    }

    /// <summary>
    /// Gives a player who has signed in to the social network some neighbours as friends. They differ in strength, so that one is ahead of the player in the
    /// month's ranking and one behind, however much the player plays. This happens only once. To remember that, the neighbours keep the player among their
    /// friends, even if the player removes them.
    /// </summary>
    public static void AddNeighbourFriends(Call call)
    {
        if (
            call.Store.Value<long>(
                $"""
                SELECT network IS NULL OR EXISTS (SELECT * FROM follow JOIN neighbour ON neighbour.tag = follow.player WHERE followed = player.tag)
                FROM player WHERE tag = {call.Player}
                """
            ) != 0
        )
            return;
        foreach (
            var friend in call
                .Store.All($"SELECT tag, nick, country FROM neighbour ORDER BY random() LIMIT {Candidates}", Neighbour.Read)
                .Where(static one => one.PointsPerDay >= MinPointsPerDay)
                .DistinctBy(static one => (int)Math.Log2(one.PointsPerDay / MinPointsPerDay))
        )
            call.Store.Run($"INSERT OR IGNORE INTO follow (player, followed) VALUES ({call.Player}, {friend.Tag}), ({friend.Tag}, {call.Player})");
    }
}
