/*
 * Stores, lists and updates clan messages in the message table, where clan and time together pick
 * out one message. Post and SendLife get the clan from OwnClan, change the data and then, like
 * Request, answer with the list from Messages. SendLife finds its message by the time that Post
 * gave it, which Messages hands out as the timestamp.
 */
using System.Globalization;

namespace Hopreel.Server;

/// <summary>
/// What clan members write to each other. A message is a list of pairs, "key@;value@@key@;value", of which the server reads
/// only who wrote it and how many lives were asked for and given.
/// </summary>
static class ClanChat
{
    const int Shown = 100;
    const string Gift = "99";

    public static object Request(Call call) => Messages(call, call.Text("clantag"));

    public static object Post(Call call)
    {
        string clan = OwnClan(call), content = call.Within("clanchatmsg").Text("msgcontent");
        if (Value(content, "usertag") != call.Player) throw new Refusal("a message must name its writer");
        // Keeps times rising within a clan even if the clock stands still or goes back: if the
        // last is 1000 and the clock says 1000, the new one is 1001.
        long last = call.Store.Value<long>($"SELECT max(time) FROM message WHERE clan = {clan}");
        call.Store.Run($"INSERT INTO message VALUES ({clan}, {Math.Max(DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(), last + 1)}, {content})");
        return Messages(call, clan);
    }

    /// <summary>Answers a request for lives, or takes a gift that somebody left for the clan.</summary>
    public static object SendLife(Call call)
    {
        string clan = OwnClan(call), receiver = call.Text("receivertag");
        long time = long.TryParse(call.Text("timestamp"), CultureInfo.InvariantCulture, out long sent) ? sent : 0;
        string? content = call.Store.Value<string>($"SELECT content FROM message WHERE clan = {clan} AND time = {time}");
        if (content != null)
        {
            // A missing or unreadable count leaves lives at 0.
            _ = int.TryParse(Value(content, "received"), CultureInfo.InvariantCulture, out int lives);
            string[] pairs = content.Split("@@");
            int received = Array.FindIndex(pairs, static pair => pair.StartsWith("received@;", StringComparison.Ordinal));
            if (received >= 0) pairs[received] = $"received@;{lives + 1}";
            content = string.Join("@@", pairs);
            call.Store.Run($"UPDATE message SET content = {content} WHERE clan = {clan} AND time = {time}");
        }
        // For a gift, only the count rises and no mail is sent. Without a stored message, the life
        // is still mailed.
        if (content == null || Value(content, "request") != Gift)
        {
            if (call.Store.Value<string>($"SELECT clan FROM player WHERE tag = {receiver}") != clan) throw new Refusal("that player is no member");
            Mails.Send(call, receiver, "tavclan", Mails.ClanLife, Mails.OneLife);
        }
        return Messages(call, clan);
    }

    static object Messages(Call call, string clan)
    {
        // Descending order makes the limit keep the newest messages; the reversal then puts the
        // oldest first.
        var messages = call.Store.All($"SELECT time, content FROM message WHERE clan = {clan} ORDER BY time DESC LIMIT {Shown}",
            static row => new { timestamp = row.GetInt64(0).ToString(CultureInfo.InvariantCulture), msgcontent = row.GetString(1) });
        messages.Reverse();
        return new { arrclanchatmsg = messages };
    }

    static string OwnClan(Call call) =>
        Clans.ClanOf(call) is not "" and var clan && clan == call.Text("clantag") ? clan : throw new Refusal("that is not your clan");

    /// <summary>
    /// The first matching pair wins, and a missing key gives "". For "received", the slice skips 8
    /// + 2 characters, so "received@;3" gives "3".
    /// </summary>
    static string Value(string content, string key) =>
        content.Split("@@").FirstOrDefault(pair => pair.StartsWith(key + "@;", StringComparison.Ordinal))?[(key.Length + 2)..] ?? "";
}
