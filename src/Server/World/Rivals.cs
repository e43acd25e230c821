using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Finds those with whom a player or a clan competes: others of the same strength who begin at the same time, and neighbours in all places
/// that are left. Some of them will do better than he usually does, most of them worse, and how hard a field is depends on luck.
/// </summary>
static class Rivals
{
    const int Players = 50, Clans = 20;

    /// <summary>One of so many is a real one at most: among themselves, only a few could win anything.</summary>
    const int RealOnes = 5;

    /// <summary>Points that a newcomer earns in a day, as far as anybody knows.</summary>
    const double FirstPace = 190;

    /// <summary>What the best neighbour is to have for each point that is expected of the newcomer, and how many times less the weakest has.</summary>
    const double Best = 1.35, Range = 80;

    /// <summary>The hardest field has so many times more than the middle one, and that than the easiest.</summary>
    const double Luck = 1.6;

    /// <summary>Players meet each other if the natural logarithms of their strength differ by less, and nobody is ahead by more than this.</summary>
    const double SameStrength = .25;

    static readonly TimeSpan headStart = TimeSpan.FromHours(2);

    /// <summary>Whoever comes later than so long before the end finds neighbours who began then: nobody wins because the others are asleep.</summary>
    public static readonly TimeSpan Shortest = TimeSpan.FromDays(2);

    /// <summary>Gives a player, or all members of a clan, a place among others. They count from now on.</summary>
    public static void Find(Store store, Round round, DateTimeOffset now, string entrant)
    {
        var latest = round.End - Shortest;
        var since = now < latest ? now : latest;
        var gains = GainsUntilTheEnd(store, round, since, entrant);
        gains.Remove(entrant, out double expected);
        int size = round.IsOfClans ? Clans : Players;
        long strength = (long)Math.Round(Math.Log(expected + 1) / SameStrength);
        string newcomer = round.IsOfClans ? store.Value<string>($"SELECT founder FROM clan WHERE tag = {entrant}")! : entrant;
        // Otherwise one who makes up players could put them before all who begin today.
        string household = Households.OfNewcomer(store, newcomer, now);
        var begun = store.All($"""
            UPDATE field SET taken = taken + 1 WHERE id = (
                SELECT id FROM field WHERE round = {round.Number} AND strength = {strength} AND household = {household} AND taken < {size / RealOnes} AND begun > {(now - headStart).ToUnixTimeSeconds()})
            RETURNING id
            """, static row => row.GetInt64(0));
        // In a field that others have begun, the weakest neighbour makes room.
        foreach (long other in begun) store.Run($"""
            DELETE FROM effort WHERE field = {other} AND entrant = (
                SELECT entrant FROM standing WHERE field = {other} GROUP BY entrant HAVING min(simulated) ORDER BY sum(score), entrant LIMIT 1)
            """);
        long field = begun is [var found] ? found : store.All(
            $"INSERT INTO field (round, strength, household, begun) VALUES ({round.Number}, {strength}, {household}, {now.ToUnixTimeSeconds()}) RETURNING id",
            static row => row.GetInt64(0)).Single();
        Enter(store, field, entrant);
        if (begun.Count > 0) return;

        double hardness = Best * Math.Pow(Luck, Random.Shared.NextDouble() * 2 - 1);
        for (int i = 0; i < size - 1 && gains.Count > 0; i++)
        {
            double wanted = expected * hardness * Math.Pow(Range, -i / (size - 1.0));
            string rival = gains.MinBy(gain => Math.Abs(Math.Log((gain.Value + 1) / (wanted + 1)))).Key;
            gains.Remove(rival);
            Enter(store, field, rival, neighboursOnly: true);
        }
        if (since == now) return;
        foreach (var neighbour in Neighbours.Residents)
            store.Run($"UPDATE effort SET start = {(long)(neighbour.PointsAt(since) * round.CountsAPoint)} WHERE field = {field} AND player = {neighbour.Tag}");
    }

    /// <summary>A player, or all members of a clan, take part from now on. Nobody fights for two clans in one round; neighbours do, unseen.</summary>
    public static void Enter(Store store, long field, string entrant, bool neighboursOnly = false) => store.Run($"""
        INSERT OR IGNORE INTO effort (field, player, entrant, start)
        SELECT id, tag, {entrant}, CASE round % 2 WHEN 0 THEN cups ELSE shields END
        FROM field JOIN player ON tag IN (SELECT {entrant} WHERE round % 2 = 0 UNION ALL SELECT tag FROM player WHERE round % 2 = 1 AND clan = {entrant})
        WHERE id = {field} AND (EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag) OR NOT {neighboursOnly} AND NOT EXISTS (
            SELECT * FROM effort AS own JOIN field AS other ON other.id = own.field WHERE own.player = tag AND other.round = field.round))
        """);

    /// <summary>Points that the neighbours, alone or as clans, will have earned by the last hour, and what is expected of the entrant himself.</summary>
    static Dictionary<string, double> GainsUntilTheEnd(Store store, Round round, DateTimeOffset since, string entrant)
    {
        var neighbours = Neighbours.Residents.ToDictionary(
            static neighbour => neighbour.Tag, neighbour => (double)Math.Max(0, neighbour.PointsAt(round.LastCall) - neighbour.PointsAt(since)));
        double Gain(string player, double pace) =>
            neighbours.TryGetValue(player, out double points) ? points : (pace > 0 ? pace : FirstPace) * (round.End - since).TotalDays;

        if (round.IsOfClans)
            return store.All($"SELECT clan, tag, pace FROM player WHERE clan = {entrant} OR clan IS NOT NULL AND tag IN (SELECT tag FROM neighbour)",
                row => (Clan: row.GetString(0), Points: Gain(row.GetString(1), row.GetDouble(2)))).GroupBy(static member => member.Clan)
                .ToDictionary(static clan => clan.Key, static clan => clan.Sum(static member => member.Points));
        neighbours[entrant] = Gain(entrant, store.Value<double>($"SELECT pace FROM player WHERE tag = {entrant}"));
        return neighbours;
    }
}
