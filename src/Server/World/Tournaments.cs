using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Who collects most stars, and whose clan most shields. Whoever takes part competes in a field of his own strength, and counts from that
/// moment on. When the round is over its scores stand, and the result waits for each player until he takes it.
/// </summary>
static class Tournaments
{
    const int Coming = 1, Open = 2, Finished = 3;

    static readonly ShippedFile<Prizes> prizes = new("content/settings/TournamentPrizes.json");

    /// <summary>What each has collected in his field, for himself or for his clan. Players bring it with their saves.</summary>
    public const string Efforts = $"""
        CREATE TEMP VIEW standing AS SELECT
            field, round, player, entrant, claimed, coalesce({Neighbour.IsOne}, 0) AS simulated,
            coalesce(final, max(CASE round % 2 WHEN 0 THEN cups ELSE shields END - start, 0)) AS score
        FROM effort JOIN field ON field.id = effort.field JOIN player ON player.tag = effort.player
        """;

    /// <summary>Where players or clans stand, from 0 on. Whoever is level with neighbours stands behind them.</summary>
    public const string Places = """
        CREATE TEMP VIEW place AS SELECT
            field, round, entrant, sum(score) AS score,
            row_number() OVER (PARTITION BY field ORDER BY sum(score) DESC, max(simulated) DESC, entrant) - 1 AS place
        FROM standing GROUP BY field, entrant
        """;

    /// <summary>Takes part, asks how things stand, or claims what a round has brought.</summary>
    public static object Trigger(Call call)
    {
        int trigger = (int)call.Number("triggertype");
        if (trigger is < 1 or > 6) throw new Refusal("there is no such trigger");
        bool clans = trigger % 2 == 0, enrols = trigger <= 2, claims = trigger >= 5;

        if (enrols) Enrol(call, clans);
        var part = PartOf(call, clans);
        string rank = part == null ? "" : $"{part.Round.Number}_{PlaceOf(part.Entrant, Standings(call, part))}";
        bool granted = claims && part is { IsOver: true };
        if (granted)
        {
            GivePrize(call, part!);
            part = PartOf(call, clans);
        }
        var open = Round.At(call.Now);
        return new
        {
            triggertype = trigger,
            tagbool = claims ? granted : part != null,
            tagint = part is { IsOver: true } ? Finished : open.IsOfClans == clans ? Open : Coming,
            taglong = (part?.Round ?? open).End.ToUnixTimeSeconds(),
            tagstring = rank,
        };
    }

    /// <summary>Those with whom the caller competes, or did if he still has to hear how it ended; the best first.</summary>
    public static List<PlayerRecord> PlayersWith(Call call) => PartOf(call, clans: false) is { } part ? Players(call, part, Standings(call, part)) : [];

    /// <summary>What each member has done for the caller's clan.</summary>
    public static List<PlayerRecord> MembersWith(Call call) => PartOf(call, clans: true) is { } part ? Players(call, part, Members(call, part)) : [];

    /// <summary>The clans with which the caller's own competes.</summary>
    public static List<ClanRecord> ClansWith(Call call)
    {
        if (PartOf(call, clans: true) is not { } part) return [];
        var records = call.Store.Records<ClanRecord>($"SELECT * FROM clan_record WHERE clantag IN (SELECT entrant FROM effort WHERE field = {part.Field})")
            .ToDictionary(static clan => clan.Clantag);
        return [.. Standings(call, part).Where(clan => records.ContainsKey(clan.Tag)).Select(clan => records[clan.Tag] with { Score = clan.Score, Seasoncore = clan.Score })];
    }

    /// <summary>Where somebody stands in the players' round that is on, from 0 on. Null if he takes no part in it.</summary>
    public static long? PlaceNow(Call call, string player)
    {
        // Asked in one, it would find out everybody's place in all fields.
        long field = call.Store.Value<long>(
            $"SELECT field FROM standing WHERE player = {player} AND entrant = {player} AND round = {Round.At(call.Now).Number}");
        return field == 0 ? null : call.Store.Value<long>($"SELECT place FROM place WHERE field = {field} AND entrant = {player}");
    }

    /// <summary>Rounds that have ended since anybody looked, though their scores do not stand yet.</summary>
    public static List<Round> ToSettle(Store store, DateTimeOffset now) => store.All(
        $"SELECT DISTINCT round FROM field WHERE NOT settled AND round < {Round.At(now).Number} ORDER BY round", static row => new Round(row.GetInt64(0)));

    /// <summary>A clock that ran ahead for a while has ended rounds before their time: they go on. Whoever has taken a prize there gets no other.</summary>
    public static void Resume(Store store, DateTimeOffset now)
    {
        long open = Round.At(now).Number;
        store.Run($"UPDATE effort SET final = NULL WHERE field IN (SELECT id FROM field WHERE settled AND round >= {open})");
        store.Run($"UPDATE field SET settled = 0 WHERE settled AND round >= {open}");
    }

    /// <summary>From now on the scores stand, whatever players still bring.</summary>
    public static void Settle(Store store, Round round)
    {
        store.Run($"""
            UPDATE effort SET final = standing.score FROM standing
            WHERE standing.round = {round.Number} AND standing.field = effort.field AND standing.player = effort.player
            """);
        store.Run($"UPDATE field SET settled = 1 WHERE round = {round.Number}");
        if (round.IsOfClans) store.Run($"""
            UPDATE clan SET best_rank = CASE WHEN best_rank BETWEEN 0 AND place THEN best_rank ELSE place END FROM place WHERE round = {round.Number} AND tag = entrant
            """);
        else store.Run($"""
            UPDATE player SET star_rank = place, best_star_rank = CASE WHEN best_star_rank BETWEEN 0 AND place THEN best_star_rank ELSE place END
            FROM place WHERE round = {round.Number} AND tag = entrant
            """);
        // Next time he meets others who do as well as he did now and before.
        double pointsEach = 1 / round.CountsAPoint, end = round.End.ToUnixTimeSeconds();
        store.Run($"""
            UPDATE player SET pace = CASE pace WHEN 0 THEN earned ELSE (pace + earned) / 2 END
            FROM (SELECT player AS who, score * {pointsEach} * 86400 / max({end} - begun, {Rivals.Shortest.TotalSeconds}) AS earned
                FROM standing JOIN field ON id = field WHERE standing.round = {round.Number} AND score > 0 AND NOT simulated)
            WHERE tag = who
            """);
        // Nobody asks for a field again in which all players know how it ended.
        store.Run($"DELETE FROM field WHERE settled AND id NOT IN (SELECT field FROM standing WHERE NOT claimed AND NOT simulated AND score > 0)");
    }

    /// <summary>Whoever has joined a clan since it entered fights for it too.</summary>
    public static void CallMembers(Store store, DateTimeOffset now)
    {
        if (Round.At(now) is not { IsOfClans: true } round) return;
        foreach (var (field, clan) in store.All($"SELECT DISTINCT field, entrant FROM standing WHERE round = {round.Number} AND NOT simulated",
            static row => (row.GetInt64(0), row.GetString(1)))) Rivals.Enter(store, field, clan);
    }

    static void Enrol(Call call, bool clans)
    {
        var round = Round.At(call.Now);
        string entrant = clans ? Clans.ClanOf(call) : call.Player;
        if (round.IsOfClans != clans || entrant == "") return;
        if (call.Store.Value<long>($"SELECT count(*) FROM standing WHERE player = {call.Player} AND round = {round.Number}") > 0) return;
        // His clan may compete already.
        var begun = !clans ? [] : call.Store.All(
            $"SELECT field FROM standing WHERE round = {round.Number} AND NOT simulated AND entrant = {entrant} LIMIT 1", static row => row.GetInt64(0));
        if (begun is [var field]) Rivals.Enter(call.Store, field, entrant);
        else Rivals.Find(call.Store, round, call.Now, entrant);
    }

    /// <summary>The oldest result that the caller still has to hear of, or else what he takes part in now.</summary>
    static Part? PartOf(Call call, bool clans)
    {
        long open = Round.At(call.Now).Number;
        return call.Store.All($"""
            SELECT field, round, entrant FROM standing
            WHERE player = {call.Player} AND round % 2 = {clans} AND (round = {open} OR round < {open} AND score > 0 AND NOT claimed)
            ORDER BY round LIMIT 1
            """, row => new Part(row.GetInt64(0), new(row.GetInt64(1)), row.GetString(2), IsOver: row.GetInt64(1) < open)).FirstOrDefault();
    }

    static void GivePrize(Call call, Part part)
    {
        call.Store.Run($"UPDATE effort SET claimed = 1 WHERE field = {part.Field} AND player = {call.Player}");
        int place = PlaceOf(part.Entrant, Standings(call, part));
        var (players, clans, members) = prizes.Content;
        Give(part.Round.IsOfClans ? clans : players, place);
        // The best of a clan get something on top.
        if (part.Round.IsOfClans && place < clans.Length) Give(members, PlaceOf(call.Player, Members(call, part)));

        void Give(string[] packs, int place)
        {
            if (place < packs.Length) Grants.Give(call, call.Player, "tournament", packs[place]);
        }
    }

    /// <summary>Players or clans, the best first.</summary>
    static List<Standing> Standings(Call call, Part part) =>
        call.Store.All($"SELECT entrant, score FROM place WHERE field = {part.Field} ORDER BY place", Standing.Read);

    static List<Standing> Members(Call call, Part part) => call.Store.All($"""
        SELECT player, score FROM standing WHERE field = {part.Field} AND entrant = {part.Entrant} ORDER BY score DESC, simulated DESC, player
        """, Standing.Read);

    static List<PlayerRecord> Players(Call call, Part part, List<Standing> standings)
    {
        var records = Social.Players.Find(call, $"SELECT * FROM player_record WHERE usertag IN (SELECT player FROM effort WHERE field = {part.Field})")
            .ToDictionary(static player => player.Usertag);
        return standings.ConvertAll(standing => records[standing.Tag] with { Totalscore = standing.Score });
    }

    static int PlaceOf(string tag, List<Standing> standings) => standings.FindIndex(standing => standing.Tag == tag);

    /// <summary>Packs of gifts for the first places.</summary>
    sealed record Prizes(string[] Players, string[] Clans, string[] Members);

    /// <summary>What somebody takes part in.</summary>
    /// <param name="Entrant">He himself, or his clan.</param>
    sealed record Part(long Field, Round Round, string Entrant, bool IsOver);

    readonly record struct Standing(string Tag, long Score)
    {
        public static Standing Read(Microsoft.Data.Sqlite.SqliteDataReader row) => new(row.GetString(0), row.GetInt64(1));
    }
}
