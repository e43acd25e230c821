using Hopreel.Server.Social;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Simulation;

/// <summary>
/// The tournaments: players compete for the most stars, clans for the most shields. Each participant gets a field, which is a group of opponents of the same
/// strength. What a participant collects from that moment on counts. After the end of the round, the scores are final, and the result waits until the player
/// claims it.
/// </summary>
static class Tournaments
{
    const int Coming = 1,
        Open = 2,
        Finished = 3;

    /// <summary>Marks the scores of deleted players. They stay final even if the round continues because the clock was ahead.</summary>
    const long StartOfDeleted = long.MaxValue;

    /// <summary>How many fields are settled or deleted at once. That takes about a tenth of a second.</summary>
    const int MaxFieldsAtOnce = 100;

    static readonly JsonFile<Prizes> prizes = new("content/settings/TournamentPrizes.json");

    /// <summary>
    /// SQL that creates a view of what each player has collected in a field, alone or for a clan. The stars and shields of real players come from their saves.
    /// </summary>
    public const string StandingView = $"""
        CREATE TEMP VIEW standing AS SELECT
            field, round, player, entrant, start, claimed, coalesce({Neighbour.SqlCondition}, 0) AS simulated,
            coalesce(final, max(CASE round % 2 WHEN 0 THEN cups ELSE shields END - start, 0)) AS score
        FROM effort JOIN field ON field.id = effort.field JOIN player ON player.tag = effort.player
        """;

    /// <summary>
    /// SQL that creates a view of the places of players or clans in a field. The best place is 0. At equal scores, neighbours (simulated players) are ahead of
    /// real players.
    /// </summary>
    public const string PlaceView = """
        CREATE TEMP VIEW place AS SELECT
            field, round, entrant, sum(score) AS score, min(simulated) AS simulated,
            row_number() OVER (PARTITION BY field ORDER BY sum(score) DESC, max(simulated) DESC, entrant) - 1 AS place
        FROM standing GROUP BY field, entrant
        """;

    /// <summary>
    /// Handles all tournament requests. Their "triggertype" says what to do: enter (1, 2), return the current state (3, 4) or claim the prize (5, 6). Odd
    /// numbers are for players, even ones for clans.
    /// </summary>
    public static object Trigger(Call call)
    {
        int trigger = (int)call.Number("triggertype");
        if (trigger is < 1 or > 6)
            throw new Refusal("there is no such trigger");
        bool isForClans = trigger % 2 == 0,
            enrols = trigger <= 2,
            claims = trigger >= 5;

        if (enrols)
            Enrol(call, isForClans);
        var parts = ParticipationsOf(call, isForClans);
        var part = parts.FirstOrDefault();
        string rank = part == null ? "" : $"{part.Round.Number}_{PlaceOf(part.Entrant, Standings(call, part))}";
        bool granted = claims && part is { IsOver: true };
        if (granted)
        {
            GivePrize(call, part!);
            parts = ParticipationsOf(call, isForClans);
            part = parts.FirstOrDefault();
        }
        var open = TournamentRound.At(call.Now);
        var openOrNext = open.IsForClans == isForClans ? open : new TournamentRound(open.Number + 1);
        return new
        {
            triggertype = trigger,
            tagbool = claims ? granted : part != null,
            tagint = part is { IsOver: true } ? Finished
            : open.IsForClans == isForClans ? Open
            : Coming,
            taglong = (part?.Round ?? open).End.ToUnixTimeSeconds(),
            tagstring = rank,
            start = parts.LastOrDefault()?.Start ?? 0,
            countsuntil = parts.Exists(static one => !one.IsOver) ? open.End.ToUnixTimeSeconds() : 0,
            roundbegin = openOrNext.Begin.ToUnixTimeSeconds(),
            roundend = openOrNext.End.ToUnixTimeSeconds(),
        };
    }

    /// <summary>
    /// The players in the caller's field, the best first. After the end of the round, they are still returned until the caller has claimed the result.
    /// </summary>
    public static List<PlayerRecord> PlayersInField(Call call) =>
        ParticipationOf(call, isForClans: false) is { } part ? RecordsOf(call, part, Standings(call, part)) : [];

    /// <summary>The members of the caller's clan, with what each has collected for it.</summary>
    public static List<PlayerRecord> MembersInField(Call call) =>
        ParticipationOf(call, isForClans: true) is { } part ? RecordsOf(call, part, Members(call, part)) : [];

    /// <summary>The clans in the same field as the caller's, the best first.</summary>
    public static List<ClanRecord> ClansInField(Call call)
    {
        if (ParticipationOf(call, isForClans: true) is not { } part)
            return [];
        return
        [
            .. Standings(call, part)
                .SelectMany(
                    standing => Clans.Find(call, standing.Tag),
                    static (standing, clan) => clan with { Score = standing.Score, Seasoncore = standing.Score }
                ),
        ];
    }

    /// <summary>The player's place in the current round for players, the first being 0. Null if the player does not take part.</summary>
    public static long? CurrentPlace(Call call, string player)
    {
        // Finds the field with a query of its own, because a single query would compute the places in all fields. The "+" keeps SQLite from searching all
        // fields of the round for the player.
        long field = call.Store.Value<long>(
            $"SELECT field FROM standing WHERE player = {player} AND entrant = {player} AND +round = {TournamentRound.At(call.Now).Number}"
        );
        return field == 0 ? null : call.Store.Value<long>($"SELECT place FROM place WHERE field = {field} AND entrant = {player}");
    }

    /// <summary>Rounds that have ended but whose scores are not final yet.</summary>
    public static List<TournamentRound> UnsettledRounds(Store store, DateTimeOffset now) =>
        store.All(
            $"SELECT DISTINCT round FROM field WHERE NOT settled AND round < {TournamentRound.At(now).Number} ORDER BY round",
            static row => new TournamentRound(row.GetInt64(0))
        );

    /// <summary>
    /// Continues the current round if it was ended too early because the clock was ahead. Players who have already claimed a prize there get no second one.
    /// Leaves later rounds as they are until their time comes: if the clock is years behind, these are all rounds that have ever ended.
    /// </summary>
    public static void ReopenRound(Store store, DateTimeOffset now)
    {
        long open = TournamentRound.At(now).Number;
        store.Run($"UPDATE effort SET final = NULL WHERE start <> {StartOfDeleted} AND field IN (SELECT id FROM field WHERE settled AND round = {open})");
        store.Run($"UPDATE field SET settled = 0 WHERE settled AND round = {open}");
    }

    /// <summary>
    /// Makes the scores of a round final, so that later saves do not change them. A round with thousands of fields takes many calls, because all requests have
    /// to wait for each of them.
    /// </summary>
    /// <returns>Whether all scores of the round are final.</returns>
    public static bool Settle(Store store, TournamentRound round)
    {
        var fields = store.All($"SELECT id FROM field WHERE round = {round.Number} AND NOT settled ORDER BY id LIMIT {MaxFieldsAtOnce + 1}", static row =>
            row.GetInt64(0)
        );
        bool isLastCall = fields.Count <= MaxFieldsAtOnce;
        if (isLastCall && DeleteClaimed(store, round) == MaxFieldsAtOnce)
            return false;
        Settle(store, round, fields[0], fields[Math.Min(fields.Count, MaxFieldsAtOnce) - 1], isLastCall);
        return isLastCall;
    }

    /// <summary>
    /// Makes the scores final in the player's fields of earlier rounds. Right after the end of a round with thousands of fields, they may still be waiting for
    /// their turn. Must be called before the player's stars or shields change.
    /// </summary>
    public static void SettleFieldsOf(Call call)
    {
        foreach (
            var (field, round) in call.Store.All(
                $"""
                SELECT id, round FROM effort JOIN field ON id = field
                WHERE player = {call.Player} AND NOT settled AND round < {TournamentRound.At(call.Now).Number}
                """,
                static row => (row.GetInt64(0), row.GetInt64(1))
            )
        )
            Settle(call.Store, new(round), field, field, includesNeighbours: false);
    }

    /// <param name="first">The id of the first field to settle. Fields between this one and the last that are settled already keep their scores.</param>
    /// <param name="includesNeighbours">
    /// Whether neighbours (simulated players) get a place, too. They compete in many fields, but only one of their places counts in each round.
    /// </param>
    static void Settle(Store store, TournamentRound round, long first, long last, bool includesNeighbours)
    {
        // Each "+" keeps SQLite from reading all fields of the round.
        store.Run(
            $"""
            UPDATE effort SET final = standing.score FROM standing
            WHERE +standing.round = {round.Number} AND standing.field BETWEEN {first} AND {last}
                AND standing.field = effort.field AND standing.player = effort.player
            """
        );
        if (round.IsForClans)
            store.Run(
                $"""
                UPDATE clan SET best_rank = CASE WHEN best_rank BETWEEN 0 AND place THEN best_rank ELSE place END, best_score = max(best_score, score)
                FROM (
                    SELECT entrant, min(place) AS place, max(score) AS score FROM place
                    WHERE +round = {round.Number} AND field BETWEEN {first} AND {last} AND simulated <= {includesNeighbours}
                        -- The neighbours of a clan also compete in other clans' fields. If the clan has real players, only the field that they have entered
                        -- counts.
                        AND (NOT simulated OR NOT EXISTS (SELECT tag FROM player WHERE clan = entrant EXCEPT SELECT tag FROM neighbour WHERE clan = entrant))
                    GROUP BY entrant
                ) WHERE tag = entrant
                """
            );
        else
            store.Run(
                $"""
                UPDATE player SET star_rank = place, best_star_rank = CASE WHEN best_star_rank BETWEEN 0 AND place THEN best_star_rank ELSE place END
                FROM place WHERE +round = {round.Number} AND field BETWEEN {first} AND {last} AND simulated <= {includesNeighbours} AND tag = entrant
                """
            );
        // Updates the players' pace: their average points per day in the rounds in which they scored, where the latest round counts half. The pace decides how
        // strong a player's next opponents are.
        double pointsEach = 1 / round.ScorePerPoint,
            end = round.End.ToUnixTimeSeconds();
        store.Run(
            $"""
            UPDATE player SET pace = CASE pace WHEN 0 THEN earned ELSE (pace + earned) / 2 END
            FROM (SELECT player AS who, score * {pointsEach} * 86400 / max({end} - begun, {Matchmaking.MinScoringTime.TotalSeconds}) AS earned
                FROM standing JOIN field ON id = field
                WHERE +standing.round = {round.Number} AND field BETWEEN {first} AND {last} AND NOT settled AND score > 0 AND NOT simulated)
            WHERE tag = who
            """
        );
        store.Run($"UPDATE field SET settled = 1 WHERE round = {round.Number} AND id BETWEEN {first} AND {last}");
    }

    /// <summary>
    /// Deletes fields in which all real players with a score have claimed their result, but not too many at once. Keeps those of the last three rounds, because
    /// they continue if the clock was ahead, see <see cref="ReopenRound"/>. Does not search rounds that ended more than a month ago, because their fields
    /// mostly wait for players who never come back.
    /// </summary>
    /// <returns>How many fields were deleted.</returns>
    static int DeleteClaimed(Store store, TournamentRound round) =>
        store.Run(
            $"""
            DELETE FROM field WHERE id IN (
                SELECT id FROM field WHERE settled AND round BETWEEN {round.Number - 10} AND {round.Number - 3}
                    AND NOT EXISTS (SELECT * FROM standing WHERE field = id AND NOT claimed AND NOT simulated AND score > 0)
                LIMIT {MaxFieldsAtOnce})
            """
        );

    /// <summary>
    /// Adds members who have joined the clan since it entered the current round. Returns false if no present member has entered the clan in this round.
    /// </summary>
    public static bool AddNewMembers(Store store, DateTimeOffset now, string clan)
    {
        long round = TournamentRound.At(now).Number;
        // Looks only at what the real members take part in, because searching all fields of the round takes too long, and so does searching all fields in which
        // the clan's neighbours (simulated players) take part. The "+" keeps SQLite from searching the round.
        var fields = store.All(
            $"""
            SELECT field FROM standing WHERE entrant = {clan} AND +round = {round}
                AND player IN (SELECT tag FROM player WHERE clan = {clan} EXCEPT SELECT tag FROM neighbour WHERE clan = {clan}) LIMIT 1
            """,
            static row => row.GetInt64(0)
        );
        fields.ForEach(field => Matchmaking.AddToField(store, field, clan));
        return fields.Count > 0;
    }

    /// <summary>
    /// Takes a player who has left a clan out of the current round if they have collected nothing for that clan, so that they can compete for another one. If
    /// nobody else plays for the clan, does so only once the player is in another clan: the clan would get new opponents if they came back and entered it again.
    /// </summary>
    public static void Withdraw(Call call, string player) =>
        call.Store.Run(
            $"""
            DELETE FROM effort WHERE player = {player} AND field IN (
                SELECT field FROM standing AS own JOIN player ON tag = own.player
                WHERE own.player = {player} AND own.score = 0 AND +own.round = {TournamentRound.At(call.Now).Number}
                    AND own.entrant NOT IN (own.player, coalesce(clan, '')) AND (clan IS NOT NULL OR EXISTS (
                        SELECT * FROM standing AS other
                        WHERE (other.field, other.entrant) = (own.field, own.entrant) AND other.player <> own.player AND NOT other.simulated)))
            """
        );

    /// <summary>
    /// Lets what the player has collected for clans go on counting when their data is deleted, as if they had only left: others who compete for the same clan
    /// may still win a prize with it. Neighbours (simulated players) take the player's place.
    /// </summary>
    public static void KeepClanScores(Call call) =>
        call.Store.Run(
            $"""
            UPDATE OR IGNORE effort SET final = score, start = {StartOfDeleted}, player = (
                SELECT tag FROM neighbour WHERE tag NOT IN (SELECT player FROM effort AS other WHERE other.field = effort.field) LIMIT 1)
            FROM standing
            WHERE standing.player = {call.Player} AND (effort.field, effort.player) = (standing.field, standing.player)
                AND standing.score > 0 AND EXISTS (
                    SELECT * FROM standing AS other
                    WHERE (other.field, other.entrant) = (standing.field, standing.entrant) AND other.player <> standing.player AND NOT other.simulated)
            """
        );

    static void Enrol(Call call, bool isForClans)
    {
        var round = TournamentRound.At(call.Now);
        string entrant = isForClans ? Clans.ClanOf(call) : call.Player;
        if (round.IsForClans != isForClans || entrant == "")
            return;
        if (call.Store.Value<long>($"SELECT count(*) FROM standing WHERE player = {call.Player} AND round = {round.Number}") > 0)
            return;
        // If another member has already entered the clan, the caller joins them.
        if (!isForClans || !AddNewMembers(call.Store, call.Now, entrant))
            Matchmaking.FindField(call.Store, round, call.Now, entrant);
    }

    /// <summary>
    /// The caller's participation in the oldest round whose result they have not claimed yet. If there is none, that in the current round. Null if they do not
    /// take part there either.
    /// </summary>
    static Participation? ParticipationOf(Call call, bool isForClans) => ParticipationsOf(call, isForClans).FirstOrDefault();

    /// <summary>
    /// The caller's participations in all rounds whose result they have not claimed yet and in the current one, the oldest first. Another member may have
    /// entered the caller's clan in the current round while an earlier result waits.
    /// </summary>
    static List<Participation> ParticipationsOf(Call call, bool isForClans)
    {
        SettleFieldsOf(call);
        long open = TournamentRound.At(call.Now).Number;
        return call.Store.All(
            $"""
            SELECT field, round, entrant, start FROM standing
            WHERE player = {call.Player} AND round % 2 = {isForClans} AND (round = {open} OR round < {open} AND score > 0 AND NOT claimed)
            ORDER BY round
            """,
            row => new Participation(row.GetInt64(0), new(row.GetInt64(1)), row.GetString(2), row.GetInt64(3), IsOver: row.GetInt64(1) < open)
        );
    }

    static void GivePrize(Call call, Participation part)
    {
        call.Store.Run($"UPDATE effort SET claimed = 1 WHERE field = {part.Field} AND player = {call.Player}");
        int place = PlaceOf(part.Entrant, Standings(call, part));
        var (players, clans, members) = prizes.Read(call.Log);
        Give(part.Round.IsForClans ? clans : players, place);
        // The best members of a clan get an extra prize.
        if (part.Round.IsForClans && place < clans.Length)
            Give(members, PlaceOf(call.Player, Members(call, part)));

        void Give(string[] packs, int place)
        {
            if (place < packs.Length)
                Grants.Give(call, call.Player, "tournament", packs[place]);
        }
    }

    /// <summary>The participants in the same field with their scores, the best first. They are players or clans, depending on the round.</summary>
    static List<Standing> Standings(Call call, Participation part) =>
        call.Store.All($"SELECT entrant, score FROM place WHERE field = {part.Field} ORDER BY place", Standing.Read);

    static List<Standing> Members(Call call, Participation part) =>
        call.Store.All(
            $"""
            SELECT player, score FROM standing WHERE field = {part.Field} AND entrant = {part.Entrant} ORDER BY score DESC, simulated DESC, player
            """,
            Standing.Read
        );

    static List<PlayerRecord> RecordsOf(Call call, Participation part, List<Standing> standings)
    {
        var records = Players
            .Find(call, $"SELECT * FROM player_record WHERE usertag IN (SELECT player FROM effort WHERE field = {part.Field})")
            .ToDictionary(static player => player.Usertag);
        return standings.ConvertAll(standing => records[standing.Tag] with { Totalscore = standing.Score });
    }

    static int PlaceOf(string tag, List<Standing> standings) => standings.FindIndex(standing => standing.Tag == tag);

    /// <summary>The prizes as names of gift packs, the first place first.</summary>
    /// <param name="Members">Extra prizes for the best members of a winning clan.</param>
    sealed record Prizes(string[] Players, string[] Clans, string[] Members);

    /// <summary>A player's participation in a round.</summary>
    /// <param name="Entrant">The tag of the player, or of their clan if clans compete.</param>
    /// <param name="Start">How much the player had ever collected when they joined.</param>
    sealed record Participation(long Field, TournamentRound Round, string Entrant, long Start, bool IsOver);

    readonly record struct Standing(string Tag, long Score)
    {
        public static Standing Read(SqliteDataReader row) => new(row.GetString(0), row.GetInt64(1));
    }
}
