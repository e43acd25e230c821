using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Brings the simulated world up to date, and stores in the database what the neighbours (simulated players) have done. So rankings and other lists of players
/// are plain queries, and always agree with each other.
/// </summary>
static class SimulatedWorld
{
    const double SpinsPerPoint = .62,
        WinsPerPoint = .46;

    /// <summary>How often a player has three stars in a row for each point that they earn, on average.</summary>
    const double StarWinsPerPoint = .019;

    /// <summary>Brings the world up to this time. Runs at the start of the server, and before the first request of each hour.</summary>
    /// <param name="inSteps">Whether to do only a part of the work if a tournament with thousands of players has ended, because requests are waiting.</param>
    /// <returns>False if this was only a step, and the method must be called again.</returns>
    public static bool AdvanceTo(Store store, DateTimeOffset now, bool inSteps = false)
    {
        var countries = store.All($"SELECT DISTINCT country FROM player WHERE country BETWEEN 0 AND {Players.NoCountry}", static row => row.GetInt32(0));
        Neighbour[] neighbours = [.. Neighbours.Initial, .. countries.SelectMany(Neighbours.AddedFor)];
        Tournaments.ReopenRound(store, now);
        // Before a round is settled, stores what the neighbours had collected by its end, because the result depends on it.
        foreach (var round in Tournaments.UnsettledRounds(store, now))
        {
            SaveNeighbours(store, round.NeighboursEnd, neighbours);
            while (!Tournaments.Settle(store, round))
                if (inSteps)
                    return false;
        }
        CorrectFutureTimes(store, now.ToUnixTimeSeconds());
        BeginMonth(store, MonthOf(now));
        AddressGroups.EndIsolation(store, now);
        Mails.DeleteOld(store, now);
        SaveNeighbours(store, now, neighbours);
        foreach (var clan in Neighbours.Clans)
            CreateClan(store, clan);
        Clans.ReplaceLostLeaders(store, now);
        ClanRecruits.JoinClans(store, now);
        return true;
    }

    // Corrects times that lie in the future because the clock was ahead. Otherwise, the isolation of new players (see AddressGroups) and the ban of removed
    // clan members would last too long. Players who are away would be shown as online, and players would not be told of new messages in their clan.
    static void CorrectFutureTimes(Store store, long now)
    {
        store.Run($"UPDATE player SET came = {now} WHERE came > {now}");
        store.Run($"UPDATE sent_away SET time = {now} WHERE time > {now}");
        // Neighbours who are playing now are stored as seen up to an hour ahead.
        store.Run(
            $"""
            UPDATE player SET seen = min(seen, {now}), looked = min(looked, {now * 1000}), joined = min(joined, {now})
            WHERE seen > {now + 3600} OR looked > {now * 1000} OR joined > {now}
            """
        );
    }

    // Begins a new month in the rankings. If another month has begun only because the clock was wrong, continues the month before.
    static void BeginMonth(Store store, int month)
    {
        store.Run($"UPDATE player SET month = last_month, points_before = points_before_last WHERE month <> {month} AND last_month = {month}");
        store.Run(
            $"""
            UPDATE player SET last_month = month, points_before_last = points_before, month = {month}, points_before = points WHERE month <> {month}
            """
        );
    }

    /// <summary>The number of the month to which this time belongs, for the month's rankings.</summary>
    public static int MonthOf(DateTimeOffset now) => now.Year * 12 + now.Month;

    /// <summary>
    /// Stores what these neighbours have done by this time. Skips neighbours for whom nothing has changed, which are most of them in most hours.
    /// </summary>
    public static void SaveNeighbours(Store store, DateTimeOffset now, IEnumerable<Neighbour> neighbours)
    {
        var month = new DateTimeOffset(now.Year, now.Month, 1, 0, 0, 0, TimeSpan.Zero);
        HashSet<Stats> stored =
        [
            .. store.Records<Stats>(
                $"""
                SELECT tag, seen, points, level, points_before AS pointsBefore, stars, spins, wins, star_wins AS starWins, cups, shields FROM neighbour
                """
            ),
        ];
        foreach (var neighbour in neighbours)
        {
            var stats = Stats.Of(neighbour, now, month);
            if (stored.Contains(stats))
                continue;
            store.Run(
                $"""
                INSERT INTO player (tag, nick, country, network, pace, seen, points, level, points_before, stars, spins, wins, star_wins, cups, shields)
                VALUES (
                    {neighbour.Tag}, {neighbour.Nick}, {neighbour.Country}, {neighbour.NetworkId}, {neighbour.PointsPerDay},
                    {stats.Seen}, {stats.Points}, {stats.Level}, {stats.PointsBefore},
                    {stats.Stars}, {stats.Spins}, {stats.Wins}, {stats.StarWins}, {stats.Cups}, {stats.Shields})
                ON CONFLICT (tag) DO UPDATE SET
                    pace = excluded.pace, seen = excluded.seen, points = excluded.points, level = excluded.level, points_before = excluded.points_before,
                    stars = excluded.stars, spins = excluded.spins, wins = excluded.wins, star_wins = excluded.star_wins,
                    cups = excluded.cups, shields = excluded.shields
                -- In a corrupt database, another row may have this neighbour's identity in the network.
                ON CONFLICT (network) DO NOTHING
                """
            );
        }
    }

    // Creates a clan of neighbours if it does not exist yet. Never changes an existing clan, because its members may have changed it or left.
    static void CreateClan(Store store, Neighbours.Clan clan)
    {
        if (store.Value<string>($"SELECT tag FROM clan WHERE tag = {clan.Tag}") != null)
            return;
        string[] members = [.. Neighbours.MembersOf(clan).Select(static member => member.Tag)];
        store.Run(
            $"""
            INSERT INTO clan (tag, name, description, badge, required_level, status, country, founder)
            VALUES ({clan.Tag}, {clan.Name}, {clan.Description}, {clan.Badge}, {clan.RequiredLevel}, {clan.Status}, {clan.Country}, {members[0]})
            """
        );
        foreach (string member in members)
            store.Run($"UPDATE player SET clan = {clan.Tag} WHERE tag = {member} AND clan IS NULL");
    }

    /// <summary>A neighbour's tag, and the columns of their row that change while they play.</summary>
    sealed record Stats(
        string Tag,
        long Seen,
        long Points,
        long Level,
        long PointsBefore,
        long Stars,
        long Spins,
        long Wins,
        long StarWins,
        long Cups,
        long Shields
    )
    {
        public static Stats Of(Neighbour neighbour, DateTimeOffset now, DateTimeOffset month)
        {
            // Neighbours who are not playing now count as last seen yesterday. With 0, an operator who deletes all players who have been away for months would
            // also delete them, and their clans would stay empty.
            long points = neighbour.PointsAt(now),
                seen = (neighbour.PlaysAt(now) ? now.AddHours(1) : new DateTimeOffset(now.UtcDateTime.Date).AddDays(-1)).ToUnixTimeSeconds();
            int level = Levels.Of(points);
            return new(
                neighbour.Tag,
                seen,
                points,
                level,
                neighbour.PointsAt(month),
                level - 1,
                (long)(points * SimulatedWorld.SpinsPerPoint),
                (long)(points * SimulatedWorld.WinsPerPoint),
                (long)(points * SimulatedWorld.StarWinsPerPoint),
                (long)(points * TournamentRound.StarsPerPoint),
                (long)(points * TournamentRound.ShieldsPerPoint)
            );
        }
    }
}
