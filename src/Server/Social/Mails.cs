using System.Globalization;

namespace Hopreel.Server.Social;

/// <summary>Lives and gifts that wait until a player takes them.</summary>
static class Mails
{
    /// <summary>What kind of mail it is, by the numbers that the game sends.</summary>
    public const int LifeRequest = 0, Life = 1, ClanLife = 3;

    public const string OneLife = "life@;1";

    const int MostShown = 100;

    public static object List(Call call) => call.Store.All(
        $"SELECT id, sender, receiver, source, type, attachments, time FROM mail WHERE receiver = {call.Player} AND taken = 0 ORDER BY id LIMIT {MostShown}",
        static row => new
        {
            id = row.GetInt64(0),
            from = row.GetString(1),
            to = row.GetString(2),
            socialref = row.GetString(3),
            msgtype = row.GetInt64(4),
            attachments = row.GetString(5).Split("@@").Select(pair => pair.Split("@;")).Where(pair => pair.Length == 2)
                .Select(pair => new { type = pair[0], amount = pair[1] }),
            timecreate = row.GetInt64(6).ToString(CultureInfo.InvariantCulture),
        });

    public static long Waiting(Call call, int? type = null) => call.Store.Value<long>(
        $"SELECT count(*) FROM mail WHERE receiver = {call.Player} AND taken = 0 AND type = coalesce({type}, type)");

    /// <summary>Says which of them had not been taken before.</summary>
    public static object Accept(Call call) => call.Numbers("mailindex")
        .FindAll(id => call.Store.Run($"UPDATE mail SET taken = 1 WHERE id = {id} AND receiver = {call.Player} AND taken = 0") > 0);

    public static object SentToday(Call call) => call.Store.All(
        $"SELECT receiver, time FROM mail WHERE sender = {call.Player} AND type <> {LifeRequest} AND time >= {Today(call)}",
        static row => new { to = row.GetString(0), unixtime = row.GetInt64(1).ToString(CultureInfo.InvariantCulture) });

    /// <summary>Each of the others gets one life a day, and one request.</summary>
    public static object? SendOrRequest(Call call)
    {
        int type = call.Number("msgtype") == LifeRequest ? LifeRequest : Life;
        var served = call.Store.All($"SELECT receiver FROM mail WHERE sender = {call.Player} AND type = {type} AND time >= {Today(call)}",
            static row => row.GetString(0));
        foreach (string receiver in call.Texts("to").Except([.. served, call.Player])) Send(call, receiver, "friendlist", type, OneLife);
        return null;
    }

    /// <summary>Whoever does not exist gets none.</summary>
    public static void Send(Call call, string receiver, string source, int type, string attachments) => call.Store.Run($"""
        INSERT INTO mail (sender, receiver, source, type, attachments, time)
        SELECT {call.Player}, tag, {source}, {type}, {attachments}, {call.Now.ToUnixTimeSeconds()} FROM player WHERE tag = {receiver}
        """);

    static long Today(Call call) => call.Now.ToUnixTimeSeconds() / 86400 * 86400;
}
