using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>
/// Neighbours who join the clans that players found: one an hour as long as it is open, of those who have the level. Where friends are among
/// themselves, no more come than a clan needs to compete.
/// </summary>
static class Guests
{
    /// <summary>So many find their way into a clan. The rest are players.</summary>
    const int Most = 12;

    /// <summary>So many players need no more company, once their clan has as many members as a tournament asks for.</summary>
    const int Friends = 3, Team = 5;

    const int SecondsApart = 3600;

    /// <summary>When the next one may come, after the clan was founded or its founder has changed who may join.</summary>
    public static long NextAfter(DateTimeOffset now) => now.ToUnixTimeSeconds() + SecondsApart;

    /// <summary>Lets those join who would have come by now.</summary>
    public static void Come(Store store, DateTimeOffset now)
    {
        long time = now.ToUnixTimeSeconds();
        // A clock that was ahead for a while keeps nobody away.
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
        // There are not many of them: one who makes up founders would have them all. So of the clans that today's newcomers from one address have
        // founded they find one today, and the others tomorrow.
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

    // Rather his countrymen; and whoever was sent away does not come back.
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

    /// <summary>When nobody is free any more, a clan that cannot compete yet finds company among those of another, which can without them.</summary>
    static List<Guest> Spare(Store store, string clan) => store.All(
        $"""
        SELECT neighbour.tag, neighbour.country, neighbour.level FROM neighbour JOIN guest ON guest.player = neighbour.tag AND guest.clan = neighbour.clan
        WHERE (SELECT count(*) FROM player WHERE clan = guest.clan) > {Team} AND (SELECT count(*) FROM player WHERE clan = {clan}) < {Team}
        """,
        static row => new Guest(row.GetString(0), row.GetInt64(1), row.GetInt64(2)));

    readonly record struct Host(string Clan, long Country, long RequiredLevel, bool IsOpen);

    sealed record Guest(string Tag, long Country, long Level);
}
