using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Lets neighbours (simulated players) join clans that real players have founded: one per hour, if the clan is open and the neighbour has the required level.
/// A clan with enough real players gets only as many neighbours as it needs for a tournament.
/// </summary>
static class ClanRecruits
{
    /// <summary>How many neighbours can ever join a clan, including those whom it has removed. The other places are for real players.</summary>
    const int MaxRecruits = 12;

    /// <summary>A clan with this many real players gets neighbours only until it has <see cref="TeamSize"/> members.</summary>
    const int EnoughPlayers = 3;

    /// <summary>How many members a clan needs for a tournament.</summary>
    const int TeamSize = 5;

    /// <summary>
    /// A clan is forgotten if none of its real players has been online for this many days. A founder who has left counts until they join another clan. A
    /// forgotten clan gets no neighbours, and its own can move to other clans. Otherwise, all neighbours would be in forgotten clans after some years, and the
    /// founder of a new one would stay alone.
    /// </summary>
    const int DaysUntilForgotten = 30;

    const int SecondsBetweenRecruits = 3600;

    /// <summary>The Unix time from which the next neighbour can join a clan that is founded or changed now.</summary>
    public static long NextJoinTime(DateTimeOffset now) => now.ToUnixTimeSeconds() + SecondsBetweenRecruits;

    /// <summary>Lets neighbours join all clans that were due to get one since the last call.</summary>
    public static void JoinClans(Store store, DateTimeOffset now)
    {
        long time = now.ToUnixTimeSeconds();
        // Corrects times that are too late because the clock was ahead for a while. Otherwise, these clans would wait too long for neighbours.
        store.Run($"UPDATE clan SET next_guest = {NextJoinTime(now)} WHERE next_guest > {NextJoinTime(now)}");
        long yesterday = time - Call.SecondsPerDay;
        var clans = store.All(
            $"""
            SELECT clan.tag, next_guest, clan.country, required_level, status = {ClanStatus.Open}, iif(came > {yesterday}, household, '')
            FROM clan LEFT JOIN player ON player.tag = founder WHERE next_guest BETWEEN 1 AND {time}
            """,
            static row =>
                (
                    Clan: new RecruitingClan(row.GetString(0), row.GetInt64(2), row.GetInt64(3), row.GetBoolean(4)),
                    Due: row.GetInt64(1),
                    AddressHash: row.GetString(5)
                )
        );
        if (clans.Count == 0)
            return;
        var freeNeighbours = store.Records<Candidate>($"SELECT tag, country, level, '' AS clan FROM neighbour WHERE clan IS NULL");
        // The result of NeighboursToSpare, kept because the query takes too long to repeat for each of thousands of clans. Null until a clan needs it.
        List<Candidate>? neighboursToSpare = null;
        // If new players from one address have founded several clans within a day, only one of these clans gets neighbours today. Otherwise, somebody who
        // creates players in bulk could found clans that take all free neighbours.
        var clanByAddress = store
            .All(
                $"""
                SELECT household, min(clan.tag) FROM guest JOIN clan ON clan.tag = guest.clan JOIN player ON player.tag = founder
                WHERE came > {yesterday} AND household <> '' GROUP BY household
                """,
                static row => (row.GetString(0), row.GetString(1))
            )
            .ToDictionary();
        foreach (var (recruiting, due, addressHash) in clans)
        {
            long next = due;
            while (next > 0 && next <= time)
            {
                bool hasJoined =
                    clanByAddress.GetValueOrDefault(addressHash, recruiting.Clan) == recruiting.Clan
                    && Join(store, recruiting, freeNeighbours, ref neighboursToSpare, DateTimeOffset.FromUnixTimeSeconds(next));
                if (hasJoined)
                    Tournaments.AddNewMembers(store, now, recruiting.Clan);
                if (hasJoined && addressHash != "")
                    clanByAddress[addressHash] = recruiting.Clan;
                next =
                    !hasJoined ? NextJoinTime(now)
                    : HasRoom(store, recruiting.Clan) ? next + SecondsBetweenRecruits
                    : 0;
            }
            store.Run($"UPDATE clan SET next_guest = {next} WHERE tag = {recruiting.Clan}");
        }
    }

    static bool HasRoom(Store store, string clan) => store.Value<long>($"SELECT count(*) FROM guest WHERE clan = {clan}") < MaxRecruits;

    static long CountMembers(Store store, string clan) => store.Value<long>($"SELECT count(*) FROM player WHERE clan = {clan}");

    static bool NeedsRecruits(Store store, string clan, DateTimeOffset time)
    {
        long members = CountMembers(store, clan);
        long players = members - store.Value<long>($"SELECT count(*) FROM player JOIN neighbour USING (tag) WHERE player.clan = {clan}");
        return (players < EnoughPlayers || members < TeamSize)
            && store.Value<long>($"SELECT max(max(seen, joined)) FROM player WHERE clan = {clan} AND came > 0") > ForgottenSince(time);
    }

    /// <summary>A Unix time. Clans whose real players were all last online before it are forgotten.</summary>
    static long ForgottenSince(DateTimeOffset time) => time.AddDays(-DaysUntilForgotten).ToUnixTimeSeconds();

    // Lets a neighbour join the clan, preferably one from the clan's country. Returns false if none can. A neighbour whom the clan has removed does not come
    // back.
    static bool Join(Store store, RecruitingClan recruiting, List<Candidate> freeNeighbours, ref List<Candidate>? neighboursToSpare, DateTimeOffset time)
    {
        if (!recruiting.IsOpen || !NeedsRecruits(store, recruiting.Clan, time))
            return false;
        var formerRecruits = store.All($"SELECT player FROM guest WHERE clan = {recruiting.Clan}", static row => row.GetString(0));
        var recruit = Choose(freeNeighbours.Where(one => one.Country == recruiting.Country)) ?? Choose(freeNeighbours);
        if (recruit == null && CountMembers(store, recruiting.Clan) < TeamSize)
            recruit = Choose(neighboursToSpare ??= NeighboursToSpare(store, time));
        if (recruit == null)
            return false;
        store.Run($"UPDATE player SET clan = {recruiting.Clan} WHERE tag = {recruit.Tag}");
        if (!freeNeighbours.Remove(recruit))
        {
            neighboursToSpare!.Remove(recruit);
            // The neighbour can come back if somebody returns to the former clan.
            store.Run($"DELETE FROM guest WHERE clan = {recruit.Clan} AND player = {recruit.Tag}");
            store.Run($"UPDATE clan SET next_guest = {NextJoinTime(time)} WHERE tag = {recruit.Clan}");
            // The neighbour's former clan may now be too small to lose another.
            if (CountMembers(store, recruit.Clan) <= TeamSize)
                neighboursToSpare.RemoveAll(one => one.Clan == recruit.Clan);
        }
        store.Run($"INSERT INTO guest (clan, player) VALUES ({recruiting.Clan}, {recruit.Tag})");
        NeighbourChat.SayHello(store, recruiting.Clan, recruit.Tag, time);
        return true;

        Candidate? Choose(IEnumerable<Candidate> some) =>
            some.Where(one => one.Level >= recruiting.RequiredLevel && !formerRecruits.Contains(one.Tag))
                .MinBy(one => Neighbour.SeededRandom($"{one.Tag} joins {recruiting.Clan}"));
    }

    /// <summary>
    /// Returns neighbours who can move to a clan with too few members for a tournament when no neighbour without a clan is left. Their own clans have enough
    /// members without them, or are forgotten.
    /// </summary>
    static List<Candidate> NeighboursToSpare(Store store, DateTimeOffset time) =>
        store.Records<Candidate>(
            $"""
            SELECT neighbour.tag, neighbour.country, neighbour.level, neighbour.clan
            FROM neighbour JOIN guest ON guest.player = neighbour.tag AND guest.clan = neighbour.clan JOIN clan ON clan.tag = guest.clan
            -- A forgotten clan keeps one member, because players cannot find a clan without members, and its founder may come back.
            WHERE (SELECT count(*) FROM player WHERE clan = guest.clan) > iif(
                EXISTS (
                    SELECT * FROM player
                    WHERE (clan = guest.clan OR clan IS NULL AND tag = founder) AND came > 0 AND max(seen, joined) > {ForgottenSince(time)}),
                {TeamSize}, 1)
            """
        );

    readonly record struct RecruitingClan(string Clan, long Country, long RequiredLevel, bool IsOpen);

    /// <summary>A neighbour who can join a clan.</summary>
    /// <param name="Clan">The neighbour's present clan, or "".</param>
    sealed record Candidate(string Tag, long Country, long Level, string Clan);
}
