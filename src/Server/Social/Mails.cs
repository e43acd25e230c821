using System.Globalization;

namespace Hopreel.Server.Social;

/// <summary>Lives and gifts that wait until a player takes them.</summary>
static class Mails
{
    /// <summary>What kind of mail it is, by the numbers that the game sends.</summary>
    public const int LifeRequest = 0, Life = 1, ClanLife = 3;

    const string OneLife = "life@;1", FromFriend = "friendlist", FromClan = "tavclan", FromFair = "admin";

    const int MostShown = 100, SecondsADay = 86400;

    public static object List(Call call) => call.Store.All(
        $"SELECT id, sender, receiver, source, type, attachments, time FROM mail WHERE receiver = {call.Player} AND taken = 0 ORDER BY id LIMIT {MostShown}",
        static row => new
        {
            id = row.GetInt64(0),
            from = row.GetString(1),
            to = row.GetString(2),
            socialref = row.GetString(3),
            msgtype = row.GetInt64(4),
            attachments = Attachments(row.GetString(5)).Select(static gift => new { type = gift.Id, amount = $"{gift.Amount}" }),
            timecreate = row.GetInt64(6).ToString(CultureInfo.InvariantCulture),
        });

    public static long Waiting(Call call, int? type = null) => call.Store.Value<long>(
        $"SELECT count(*) FROM mail WHERE receiver = {call.Player} AND taken = 0 AND type = coalesce({type}, type)");

    /// <summary>Takes what came with these letters, and sends a life to whoever asks for one. Says which of them had still been waiting.</summary>
    public static object Accept(Call call) => call.Numbers("mailindex").FindAll(id =>
    {
        var letters = call.Store.All(
            $"UPDATE mail SET taken = 1 WHERE id = {id} AND receiver = {call.Player} AND taken = 0 RETURNING sender, source, type, attachments",
            static row => (Sender: row.GetString(0), Source: row.GetString(1), Type: row.GetInt32(2), Attachments: row.GetString(3)));
        // Otherwise they are thrown away.
        if (letters is [var letter] && call.Flag("incominglife"))
        {
            if (letter.Type == LifeRequest) SendOnceADay(call, Life, [letter.Sender]);
            else if (letter.Source == FromFair) Grants.Give(call, call.Player, "mail", Attachments(letter.Attachments));
            else Grants.Give(call, call.Player, "mail", "FacebookGifts");
        }
        return letters.Count > 0;
    });

    public static object SentToday(Call call) => call.Store.All(
        $"SELECT receiver, time FROM mail WHERE sender = {call.Player} AND type <> {LifeRequest} AND time / {SecondsADay} = {Day(call)}",
        static row => new { to = row.GetString(0), unixtime = row.GetInt64(1).ToString(CultureInfo.InvariantCulture) });

    /// <summary>Each of the others gets one life a day, and one request.</summary>
    public static object? SendOrRequest(Call call)
    {
        SendOnceADay(call, call.Number("msgtype") == LifeRequest ? LifeRequest : Life, call.Texts("to"));
        return null;
    }

    public static void SendFromClan(Call call, string receiver) => Send(call, receiver, FromClan, ClanLife);

    static void SendOnceADay(Call call, int type, IEnumerable<string> receivers)
    {
        var served = call.Store.All(
            $"SELECT receiver FROM mail WHERE sender = {call.Player} AND type = {type} AND time / {SecondsADay} = {Day(call)}",
            static row => row.GetString(0));
        foreach (string receiver in receivers.Except([.. served, call.Player])) Send(call, receiver, FromFriend, type);
    }

    // Whoever does not exist gets none.
    static void Send(Call call, string receiver, string source, int type) => call.Store.Run($"""
        INSERT INTO mail (sender, receiver, source, type, attachments, time)
        SELECT {call.Player}, tag, {source}, {type}, {OneLife}, {call.Now.ToUnixTimeSeconds()} FROM player WHERE tag = {receiver}
        """);

    static long Day(Call call) => call.Now.ToUnixTimeSeconds() / SecondsADay;

    static IEnumerable<Gift> Attachments(string text)
    {
        foreach (string pair in text.Split("@@"))
        {
            if (pair.Split("@;") is [var id, var number] && int.TryParse(number, CultureInfo.InvariantCulture, out int amount)) yield return new(id, amount);
        }
    }
}
