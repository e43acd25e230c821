using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Lets neighbours (simulated players) join the clans that players found: one per hour, if the clan is open and the neighbour has the required level. If
/// enough real players are in a clan, it gets only as many neighbours as it needs to compete.
/// </summary>
static class Guests
{
    /// <summary>How many neighbours join a clan at most. The other places are for players.</summary>
    const int Most = 12;

    /// <summary>A clan with this many real players gets no more neighbours once it has a team: as many members as a tournament requires.</summary>
    const int Friends = 3, Team = 5;

    const int SecondsApart = 3600;

    /// <summary>When the next neighbour may join a clan that is founded or changed now, in seconds.</summary>
    public static long NextAfter(DateTimeOffset now) => now.ToUnixTimeSeconds() + SecondsApart;

    /// <summary>Lets all neighbours join whose time has come since the last call.</summary>
    public static void Come(Store store, DateTimeOffset now)
    {
        long time = now.ToUnixTimeSeconds();
        // If the clock was ahead for a while, the clans must not wait for that time.
        store.Run($"UPDATE clan SET next_guest = {NextAfter(now)} WHERE next_guest > {NextAfter(now)}");
        long yesterday = time - Call.SecondsADay;
        var clans = store.All(
            $"""
            SELECT clan.tag, next_guest, clan.country, required_level, status = {ClanStatus.Open}, iif(came > {yesterday}, household, '')
            FROM clan LEFT JOIN player ON player.tag = founder WHERE next_guest BETWEEN 1 AND {time}
            """,
            static row => (Host: new Host(row.GetString(0), row.GetInt64(2), row.GetInt64(3), row.GetBoolean(4)), Due: row.GetInt64(1), Household: row.GetString(5)));
        if (clans.Count == 0) return;
        var free = store.All(
            $"SELECT tag, country, level FROM neighbour WHERE clan IS NULL", static row => new Guest(row.GetString(0), row.GetInt64(1), row.GetInt64(2)));
        // There are few free neighbours, and somebody who creates players in bulk could found clans that take all of them. So of all clans that today's new
        // players from one address have founded, only one gets neighbours today, and the others tomorrow.
        var first = store.All(
            $"""
            SELECT household, min(clan.tag) FROM guest JOIN clan ON clan.tag = guest.clan JOIN player ON player.tag = founder
            WHERE came > {yesterday} AND household <> '' GROUP BY household
            """, static row => (row.GetString(0), row.GetString(1))).ToDictionary();
        foreach (var (host, due, household) in clans)
        {
            long next = due;
            while (next > 0 && next <= time)
            {
                bool hasJoined = first.GetValueOrDefault(household, host.Clan) == host.Clan && Join(store, host, free, DateTimeOffset.FromUnixTimeSeconds(next));
                if (hasJoined && household != "") first[household] = host.Clan;
                next = !hasJoined ? NextAfter(now) : HasRoom(store, host.Clan) ? next + SecondsApart : 0;
            }
            store.Run($"UPDATE clan SET next_guest = {next} WHERE tag = {host.Clan}");
        }
    }

    static bool HasRoom(Store store, string clan) => store.Value<long>($"SELECT count(*) FROM guest WHERE clan = {clan}") < Most;

    static bool WantsCompany(Store store, string clan)
    {
        long members = store.Value<long>($"SELECT count(*) FROM player WHERE clan = {clan}");
        long players = members - store.Value<long>($"SELECT count(*) FROM player JOIN neighbour USING (tag) WHERE player.clan = {clan}");
        return players > 0 && (players < Friends || members < Team);
    }

    // Prefers neighbours from the clan's country. Nobody joins the same clan twice, so a neighbour whom it has removed does not come back.
    static bool Join(Store store, Host host, List<Guest> free, DateTimeOffset time)
    {
        if (!host.IsOpen || !WantsCompany(store, host.Clan)) return false;
        var known = store.All($"SELECT player FROM guest WHERE clan = {host.Clan}", static row => row.GetString(0));
        var guest = Choose(free.Where(one => one.Country == host.Country)) ?? Choose(free) ?? Choose(Spare(store, host.Clan));
        if (guest == null) return false;
        free.Remove(guest);
        store.Run($"UPDATE player SET clan = {host.Clan} WHERE tag = {guest.Tag}");
        store.Run($"INSERT INTO guest VALUES ({host.Clan}, {guest.Tag})");
        ClanTalk.Introduce(store, host.Clan, guest.Tag, time);
        return true;

        Guest? Choose(IEnumerable<Guest> some) => some.Where(one => one.Level >= host.RequiredLevel && !known.Contains(one.Tag))
            .MinBy(one => Neighbour.Chance($"{one.Tag} joins {host.Clan}"));
    }

    /// <summary>
    /// For when no neighbour is free any more: if a clan has too few members to compete, returns neighbours from clans that can compete without them.
    /// </summary>
    static List<Guest> Spare(Store store, string clan) => store.All(
        $"""
        SELECT neighbour.tag, neighbour.country, neighbour.level FROM neighbour JOIN guest ON guest.player = neighbour.tag AND guest.clan = neighbour.clan
        WHERE (SELECT count(*) FROM player WHERE clan = guest.clan) > {Team} AND (SELECT count(*) FROM player WHERE clan = {clan}) < {Team}
        """,
        static row => new Guest(row.GetString(0), row.GetInt64(1), row.GetInt64(2)));

    readonly record struct Host(string Clan, long Country, long RequiredLevel, bool IsOpen);

    sealed record Guest(string Tag, long Country, long Level);
}
