using Hopreel.Server.Social;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.World;

/// <summary>Writes down what the neighbours have done since anybody looked, so that all lists are plain queries and know the same.</summary>
static class Chronicle
{
    /// <summary>What the machine brings in the long run while somebody earns a point.</summary>
    const double Spins = .62, Wins = .46, StarWins = .019;

    /// <summary>Brings everybody to this hour.</summary>
    public static void BringUpTo(Store store, DateTimeOffset now)
    {
        SetRight(store, now.ToUnixTimeSeconds());
        Tournaments.Resume(store, now);
        // A tournament ends with what everybody had by then.
        foreach (var round in Tournaments.ToSettle(store, now))
        {
            Write(store, round.LastCall, Neighbours.Residents);
            Tournaments.Settle(store, round);
        }
        BeginMonth(store, MonthOf(now));
        Households.Mingle(store, now);
        var countries = store.All($"SELECT DISTINCT country FROM player", static row => row.GetInt32(0));
        Write(store, now, [.. Neighbours.Residents, .. countries.SelectMany(Neighbours.SettlersIn)]);
        foreach (var clan in Neighbours.Clans) Gather(store, clan);
        Guests.Come(store, now);
        Tournaments.CallMembers(store, now);
    }

    // What happened while a clock ran ahead would keep somebody away from others for as long.
    static void SetRight(Store store, long now)
    {
        store.Run($"UPDATE player SET came = {now} WHERE household <> '' AND came > {now}");
        store.Run($"UPDATE sent_away SET time = {now} WHERE time > {now}");
    }

    // When a clock that ran ahead is right again, the month goes on.
    static void BeginMonth(Store store, int month)
    {
        store.Run($"UPDATE player SET month = last_month, points_before = points_before_last WHERE month > {month} AND last_month = {month}");
        store.Run($"""
            UPDATE player SET last_month = month, points_before_last = points_before, month = {month}, points_before = points WHERE month <> {month}
            """);
    }

    /// <summary>The month for which points count.</summary>
    public static int MonthOf(DateTimeOffset now) => now.Year * 12 + now.Month;

    /// <summary>What these have done by then. In most hours most of them do nothing.</summary>
    public static void Write(Store store, DateTimeOffset now, IEnumerable<Neighbour> neighbours)
    {
        var month = new DateTimeOffset(now.Year, now.Month, 1, 0, 0, 0, TimeSpan.Zero);
        var known = store.All(
            $"SELECT tag, seen, points, level, points_before, stars, spins, wins, star_wins, cups, shields FROM neighbour",
            static row => (Tag: row.GetString(0), Deeds: Deeds.Read(row))).ToDictionary(static row => row.Tag, static row => row.Deeds);
        foreach (var neighbour in neighbours)
        {
            var deeds = Deeds.Of(neighbour, now, month);
            if (known.TryGetValue(neighbour.Tag, out var before) && before == deeds) continue;
            store.Run($"""
                INSERT INTO player (tag, nick, country, network, seen, points, level, points_before, stars, spins, wins, star_wins, cups, shields)
                VALUES (
                    {neighbour.Tag}, {neighbour.Nick}, {neighbour.Country}, {neighbour.Network},
                    {deeds.Seen}, {deeds.Points}, {deeds.Level}, {deeds.PointsBefore},
                    {deeds.Stars}, {deeds.Spins}, {deeds.Wins}, {deeds.StarWins}, {deeds.Cups}, {deeds.Shields})
                ON CONFLICT (tag) DO UPDATE SET
                    picture = excluded.picture, seen = excluded.seen, points = excluded.points, level = excluded.level, points_before = excluded.points_before,
                    stars = excluded.stars, spins = excluded.spins, wins = excluded.wins, star_wins = excluded.star_wins,
                    cups = excluded.cups, shields = excluded.shields
                -- Damage can leave somebody else with his name in the network.
                ON CONFLICT (network) DO NOTHING
                """);
        }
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

    /// <summary>What a neighbour's row tells of him.</summary>
    readonly record struct Deeds(
        long Seen, long Points, long Level, long PointsBefore, long Stars, long Spins, long Wins, long StarWins, long Cups, long Shields)
    {
        public static Deeds Of(Neighbour neighbour, DateTimeOffset now, DateTimeOffset month)
        {
            long points = neighbour.PointsAt(now), seen = neighbour.PlaysAt(now) ? now.AddHours(1).ToUnixTimeSeconds() : 0;
            int level = Levels.Of(points);
            return new(seen, points, level, neighbour.PointsAt(month), level - 1, (long)(points * Chronicle.Spins), (long)(points * Chronicle.Wins),
                (long)(points * Chronicle.StarWins), (long)(points * Round.StarsAPoint), (long)(points * Round.ShieldsAPoint));
        }

        /// <summary>From a row with his tag, and these.</summary>
        public static Deeds Read(SqliteDataReader row) => new(
            row.GetInt64(1), row.GetInt64(2), row.GetInt64(3), row.GetInt64(4), row.GetInt64(5),
            row.GetInt64(6), row.GetInt64(7), row.GetInt64(8), row.GetInt64(9), row.GetInt64(10));
    }
}
