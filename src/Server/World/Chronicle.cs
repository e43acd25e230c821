namespace Hopreel.Server.World;

/// <summary>Writes down what the neighbours have done since anybody looked, so that all lists are plain queries and know the same.</summary>
static class Life
{
    const int FriendsAtFirst = 5;

    /// <summary>What the machine brings in the long run while somebody earns a point.</summary>
    const double Spins = .62, Wins = .46, StarWins = .019;

    /// <summary>What counts for tournaments while somebody earns a point: stars and shields on the middle row.</summary>
    public const double Cups = .21, Shields = .26;

    /// <summary>What a neighbour has collected by then of that for which such a round is.</summary>
    public static long Collected(Neighbour neighbour, DateTimeOffset time, Round round) => (long)(neighbour.PointsAt(time) * (round.IsOfClans ? Shields : Cups));

    /// <summary>Brings everybody to this hour.</summary>
    public static void GoOn(Store store, DateTimeOffset now)
    {
        // A tournament ends with what everybody had by then.
        foreach (var round in Tournaments.ToSettle(store, now))
        {
            GoOn(store, round.LastCall, Neighbours.Residents);
            Tournaments.Settle(store, round);
        }
        // Whoever has come this month has earned all that he has in it.
        int month = now.Year * 12 + now.Month;
        store.Run($"UPDATE player SET month = {month}, points_before = CASE month WHEN 0 THEN points_before ELSE points END WHERE month <> {month}");
        GoOn(store, now, Neighbours.Residents);
        foreach (int country in store.All($"SELECT DISTINCT country FROM player", static row => row.GetInt32(0)))
            GoOn(store, now, Neighbours.SettlersIn(country));
        foreach (var clan in Neighbours.Clans) Gather(store, clan);
        Guests.Come(store, now);
        Tournaments.CallMembers(store, now);
    }

    /// <summary>Nobody is the only one of his country.</summary>
    public static void Welcome(Call call)
    {
        long country = call.Store.Value<long>($"SELECT country FROM player WHERE tag = {call.Player}");
        var settlers = Neighbours.SettlersIn((int)country);
        if (settlers is [var first, ..] && call.Store.Value<string>($"SELECT tag FROM player WHERE tag = {first.Tag}") == null)
            GoOn(call.Store, call.Now, settlers);
    }

    /// <summary>Whoever has signed in to the social network finds friends of his own level.</summary>
    public static void Befriend(Call call)
    {
        if (call.Store.Value<long>($"""
            SELECT network IS NULL OR EXISTS (
                SELECT * FROM follow JOIN player AS other ON other.tag = followed WHERE follow.player = player.tag AND other.network < '0')
            FROM player WHERE tag = {call.Player}
            """) != 0) return;
        foreach (string friend in call.Store.All($"""
            SELECT tag FROM player WHERE network < '0'
            ORDER BY abs(level - (SELECT level FROM player WHERE tag = {call.Player})), random() LIMIT {FriendsAtFirst}
            """, static row => row.GetString(0)))
            call.Store.Run($"INSERT OR IGNORE INTO follow VALUES ({call.Player}, {friend}), ({friend}, {call.Player})");
    }

    // Once: what becomes of it afterwards is up to those who are in it.
    static void Gather(Store store, Neighbours.Clan clan)
    {
        if (store.Value<string>($"SELECT tag FROM clan WHERE tag = {clan.Tag}") != null) return;
        string[] members = [.. Neighbours.MembersOf(clan).Select(static member => member.Tag)];
        store.Run($"""
            INSERT INTO clan (tag, name, description, badge, required_level, status, country, founder)
            VALUES ({clan.Tag}, {clan.Name}, {clan.Description}, {clan.Badge}, {clan.RequiredLevel}, {clan.Status}, {clan.Country}, {members[0]})
            """);
        foreach (string member in members) store.Run($"UPDATE player SET clan = {clan.Tag} WHERE tag = {member} AND clan IS NULL");
    }

    static void GoOn(Store store, DateTimeOffset now, IEnumerable<Neighbour> neighbours)
    {
        var month = new DateTimeOffset(now.Year, now.Month, 1, 0, 0, 0, TimeSpan.Zero);
        foreach (var neighbour in neighbours)
        {
            long points = neighbour.PointsAt(now), seen = neighbour.PlaysAt(now) ? now.AddHours(1).ToUnixTimeSeconds() : 0;
            int level = Levels.Of(points);
            store.Run($"""
                INSERT INTO player (tag, nick, country, network, seen, points, level, points_before, stars, spins, wins, star_wins, cups, shields)
                VALUES (
                    {neighbour.Tag}, {neighbour.Nick}, {neighbour.Country}, {neighbour.Network},
                    {seen}, {points}, {level}, {neighbour.PointsAt(month)},
                    {level - 1}, {(long)(points * Spins)}, {(long)(points * Wins)}, {(long)(points * StarWins)},
                    {(long)(points * Cups)}, {(long)(points * Shields)})
                ON CONFLICT (tag) DO UPDATE SET
                    picture = excluded.picture, seen = excluded.seen, points = excluded.points, level = excluded.level, points_before = excluded.points_before,
                    stars = excluded.stars, spins = excluded.spins, wins = excluded.wins, star_wins = excluded.star_wins,
                    cups = excluded.cups, shields = excluded.shields
                """);
        }
    }
}
