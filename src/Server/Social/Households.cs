using System.Text.Json;

namespace Hopreel.Server.Social;

/// <summary>
/// Many who come on one day from one address may be a class, or one who makes them up. So on their first day they do with each other what they
/// like, and of all others each meets only as many as a family has. A household is where calls come from, and "" is this computer.
/// </summary>
static class Households
{
    const int Family = 5;

    /// <summary>Where somebody has come from today; "" for all others.</summary>
    public static string OfNewcomer(Store store, string player, DateTimeOffset now) =>
        store.Value<string>($"SELECT household FROM player WHERE tag = {player} AND came > {now.ToUnixTimeSeconds() - Call.SecondsADay}") ?? "";

    /// <summary>
    /// Those of whom more than a family has come from one address elsewhere today, as a list for a query's json_each. In lists for everybody they
    /// are seen tomorrow, so nobody finds these full of names that somebody has made up. The founder of his own clan the player sees at once.
    /// </summary>
    public static string StrangersTo(Call call) => JsonSerializer.Serialize(call.Store.All(
        $"""
        SELECT tag FROM player WHERE came > {call.Second - Call.SecondsADay} AND household <> '' AND household IN (
                SELECT household FROM player WHERE came > {call.Second - Call.SecondsADay} AND household <> '' AND household <> {call.Household}
                GROUP BY household HAVING count(*) > {Family})
            AND tag <> {call.Player} AND tag IS NOT (SELECT founder FROM clan JOIN player AS own ON own.clan = clan.tag WHERE own.tag = {call.Player})
        """, static row => row.GetString(0)));

    /// <summary>Whether a whole family of the player's household is with somebody elsewhere already.</summary>
    /// <param name="those">Who is with him.</param>
    public static bool IsOneTooMany(Call call, string host, Func<List<string>> those)
    {
        if (OfNewcomer(call.Store, call.Player, call.Now) is not (not "" and var household)) return false;
        // Neighbours mind nobody.
        if (call.Store.Value<long>($"SELECT household = {household} OR tag IN (SELECT tag FROM neighbour) FROM player WHERE tag = {host}") != 0) return false;
        return those().Count(other => other != call.Player && AreOne(call, other)) >= Family;
    }

    /// <summary>Whether somebody is the player, or as good as he: both have come today from the same address.</summary>
    public static bool AreOne(Call call, string other) => other == call.Player
        || (OfNewcomer(call.Store, call.Player, call.Now) is not "" and var household && OfNewcomer(call.Store, other, call.Now) == household);
}
