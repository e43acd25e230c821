using Hopreel.Server.Social;

namespace Hopreel.Server.World;

/// <summary>Neighbours who join the clans that players found: one an hour as long as it is open, of those who have the level.</summary>
static class Guests
{
    /// <summary>So many find their way into a clan. The rest are players.</summary>
    const int Most = 12;

    const int SecondsApart = 3600;

    /// <summary>When the next one may come, after the clan was founded or its founder has changed who may join.</summary>
    public static long NextAfter(DateTimeOffset now) => now.ToUnixTimeSeconds() + SecondsApart;

    /// <summary>Lets those join who would have come by now.</summary>
    public static void Come(Store store, DateTimeOffset now)
    {
        long time = now.ToUnixTimeSeconds();
        // A clock that was ahead for a while keeps nobody away.
        store.Run($"UPDATE clan SET next_guest = {NextAfter(now)} WHERE next_guest > {NextAfter(now)}");
        foreach (var (clan, due) in store.All(
            $"SELECT tag, next_guest FROM clan WHERE next_guest BETWEEN 1 AND {time}", static row => (row.GetString(0), row.GetInt64(1))))
        {
            long next = due;
            while (next > 0 && next <= time)
                next = !Join(store, clan, DateTimeOffset.FromUnixTimeSeconds(next)) ? NextAfter(now) : HasRoom(store, clan) ? next + SecondsApart : 0;
            store.Run($"UPDATE clan SET next_guest = {next} WHERE tag = {clan}");
        }
    }

    static bool HasRoom(Store store, string clan) => store.Value<long>($"SELECT count(*) FROM guest WHERE clan = {clan}") < Most;

    // Rather his countrymen; and whoever was sent away does not come back.
    static bool Join(Store store, string clan, DateTimeOffset time)
    {
        var free = store.All($"""
            SELECT neighbour.tag, neighbour.country = clan.country FROM neighbour JOIN clan ON clan.tag = {clan}
            WHERE neighbour.clan IS NULL AND level >= required_level AND status = {ClanStatus.Open}
                AND neighbour.tag NOT IN (SELECT player FROM guest WHERE clan = {clan})
            """, static row => (Tag: row.GetString(0), IsNear: row.GetBoolean(1)));
        if (free.Count == 0) return false;
        string guest = free.MinBy(one => Neighbour.Chance($"{one.Tag} joins {clan}") - (one.IsNear ? 1 : 0)).Tag;
        store.Run($"UPDATE player SET clan = {clan} WHERE tag = {guest}");
        store.Run($"INSERT INTO guest VALUES ({clan}, {guest})");
        ClanTalk.Introduce(store, clan, guest, time);
        return true;
    }
}
