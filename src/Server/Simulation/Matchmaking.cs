using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Chooses the opponents of a player or a clan in a tournament: real ones of the same strength who start at about the same time, and neighbours (simulated
/// players) for the remaining places. In most fields, a few of these neighbours do better than the player usually does, and the others do worse. How strong
/// the opponents are also depends on chance.
/// </summary>
static class Matchmaking
{
    const int PlayersPerField = 50,
        ClansPerField = 20;

    /// <summary>At most one in this many participants is a real player or clan. If all were real, only a few of them could win anything.</summary>
    const int ParticipantsPerRealOne = 5;

    /// <summary>Points per day that are expected of a player who has not scored in any tournament yet.</summary>
    const double DefaultPointsPerDay = 190;

    /// <summary>How many points the best neighbour in an average field earns for each point that is expected of the player.</summary>
    const double BestFactor = 1.35;

    /// <summary>The best neighbour in a field earns this many times as many points as the weakest.</summary>
    const double FactorRange = 80;

    /// <summary>
    /// In the hardest field, the neighbours earn the points of an average field times this number. In the easiest, they earn those points divided by this
    /// number.
    /// </summary>
    const double HardnessRange = 1.6;

    /// <summary>
    /// Real players can meet only if they have about the same strength: the natural logarithms of their expected points differ by less than this.
    /// </summary>
    const double StrengthStep = .25;

    /// <summary>Real players can meet only if the first of them has started at most this long before the others.</summary>
    static readonly TimeSpan maxStartGap = TimeSpan.FromHours(2);

    /// <summary>
    /// If a player enters during the last two days of a round, everything that the neighbours collect in these two days counts, even if they collected it
    /// before the player entered. Otherwise, the player could win just because few neighbours play in the time that is left.
    /// </summary>
    public static readonly TimeSpan MinScoringTime = TimeSpan.FromDays(2);

    /// <summary>
    /// Finds a field (a group of opponents) for a player or a clan, and adds the player or all members of the clan. What they collect from now on counts.
    /// </summary>
    public static void FindField(Store store, TournamentRound round, DateTimeOffset now, string entrant)
    {
        var latest = round.End - MinScoringTime;
        var since = now < latest ? now : latest;
        var expectedPoints = PointsUntilEnd(store, round, since, entrant);
        expectedPoints.Remove(entrant, out double expected);
        int size = round.IsForClans ? ClansPerField : PlayersPerField;
        long strength = (long)Math.Round(Math.Log(expected + 1) / StrengthStep);
        string founderOrPlayer = round.IsForClans ? store.Value<string>($"SELECT founder FROM clan WHERE tag = {entrant}")! : entrant;
        // New players compete only with new players from the same address. Otherwise, somebody who creates players in bulk could place them in everybody's
        // field.
        string addressHash = AddressGroups.HashOfNewcomer(store, founderOrPlayer, now);
        int maxRealOnes = size / ParticipantsPerRealOne;
        long field = store.Value<long>(
            $"""
            UPDATE field SET taken = taken + 1 WHERE id = (
                SELECT id FROM field WHERE round = {round.Number} AND strength = {strength} AND household = {addressHash}
                    AND taken < {maxRealOnes} AND begun > {(now - maxStartGap).ToUnixTimeSeconds()})
            RETURNING id
            """
        );
        bool isNew = field == 0;
        if (isNew)
            field = store.Value<long>(
                $"""
                INSERT INTO field (round, strength, household, begun)
                VALUES ({round.Number}, {strength}, {addressHash}, {now.ToUnixTimeSeconds()}) RETURNING id
                """
            );
        // In a field that others have started, the new participant replaces the weakest neighbour.
        else
            store.Run(
                $"""
                DELETE FROM effort WHERE field = {field} AND entrant = (
                    SELECT entrant FROM standing WHERE field = {field} GROUP BY entrant HAVING min(simulated) ORDER BY sum(score), entrant LIMIT 1)
                """
            );
        AddToField(store, field, entrant);
        if (isNew)
        {
            double hardness = BestFactor * Math.Pow(HardnessRange, Random.Shared.NextDouble() * 2 - 1);
            for (int i = 0; i < size - 1 && expectedPoints.Count > 0; i++)
            {
                double wanted = expected * hardness * Math.Pow(FactorRange, -i / (size - 1.0));
                string rival = expectedPoints.MinBy(entry => Math.Abs(Math.Log((entry.Value + 1) / (wanted + 1)))).Key;
                expectedPoints.Remove(rival);
                AddToField(store, field, rival, neighboursOnly: true);
            }
        }
        if (since == now)
            return;
        // Counts everything that the neighbours collect in the last two days, see MinScoringTime. In a field that others have started, this was already done
        // for all neighbours but those in the new clan.
        foreach (
            var neighbour in store.All(
                $"SELECT tag, nick, country FROM neighbour JOIN effort ON player = tag WHERE field = {field} AND ({isNew} OR entrant = {entrant})",
                Neighbour.Read
            )
        )
            store.Run(
                $"UPDATE effort SET start = {(long)(neighbour.PointsAt(since) * round.ScorePerPoint)} WHERE field = {field} AND player = {neighbour.Tag}"
            );
    }

    /// <summary>
    /// Adds a player, or all members of a clan, to a field. A real player can take part for only one clan in each round. Neighbours can take part for several
    /// clans, which nobody notices.
    /// </summary>
    public static void AddToField(Store store, long field, string entrant, bool neighboursOnly = false) =>
        store.Run(
            $"""
            INSERT OR IGNORE INTO effort (field, player, entrant, start)
            SELECT id, tag, {entrant}, CASE round % 2 WHEN 0 THEN cups ELSE shields END
            FROM field JOIN player ON tag IN (SELECT {entrant} WHERE round % 2 = 0 UNION ALL SELECT tag FROM player WHERE round % 2 = 1 AND clan = {entrant})
            -- The "+" keeps SQLite from searching all fields of the round for each member.
            WHERE id = {field} AND (EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag) OR NOT {neighboursOnly} AND NOT EXISTS (
                SELECT * FROM effort AS own JOIN field AS other ON other.id = own.field WHERE own.player = tag AND +other.round = field.round))
            """
        );

    /// <summary>
    /// The points that each neighbour, or each clan of neighbours, will earn from "since" to the end of the round, and those that are expected of the
    /// entrant.
    /// </summary>
    static Dictionary<string, double> PointsUntilEnd(Store store, TournamentRound round, DateTimeOffset since, string entrant)
    {
        double days = (round.End - since).TotalDays;
        // Adds up the stored paces of the clans' members. Computing what each neighbour will earn would take too long, because there can be thousands. Leaves
        // out other players' clans, because they would be shown without what their players collect.
        if (round.IsForClans)
            return store
                .All(
                    $"""
                    SELECT clan, sum(iif(pace > 0, pace, {DefaultPointsPerDay})) FROM player WHERE clan = {entrant}
                        OR clan IN (SELECT clan.tag FROM clan JOIN neighbour ON neighbour.tag = founder) AND tag IN (SELECT tag FROM neighbour) GROUP BY clan
                    """,
                    row => (Clan: row.GetString(0), Points: row.GetDouble(1) * days)
                )
                .ToDictionary(static clan => clan.Clan, static clan => clan.Points);
        var points = Neighbours.Initial.ToDictionary(
            static neighbour => neighbour.Tag,
            neighbour => (double)Math.Max(0, neighbour.PointsAt(round.NeighboursEnd) - neighbour.PointsAt(since))
        );
        double pace = store.Value<double>($"SELECT pace FROM player WHERE tag = {entrant}");
        points[entrant] = (pace > 0 ? pace : DefaultPointsPerDay) * days;
        return points;
    }
}
