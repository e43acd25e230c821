using System.Globalization;

namespace Hopreel.Server.Social;

/// <summary>
/// What clan members write to each other. A message is a list of pairs, "key@;value@@key@;value", of which the server reads
/// only who wrote it and how many lives were asked for and given.
/// </summary>
static class ClanChat
{
    const int Shown = 100;
    const string Gift = "99";

    public static object Request(Call call) => Messages(call, OwnClan(call));

    public static object Post(Call call)
    {
        string clan = OwnClan(call), content = call.Within("clanchatmsg").Text("msgcontent");
        if (!Values(content, "usertag").SequenceEqual([call.Player])) throw new Refusal("a message must name its writer and nobody else");
        long last = call.Store.Value<long>($"SELECT max(time) FROM message WHERE clan = {clan}");
        call.Store.Run($"INSERT INTO message VALUES ({clan}, {Math.Max(call.Now.ToUnixTimeMilliseconds(), last + 1)}, {content}, {call.Player})");
        return Messages(call, clan);
    }

    /// <summary>Answers a request for lives, or takes a gift that somebody left for the clan. Each of the others does so once.</summary>
    public static object SendLife(Call call)
    {
        string clan = OwnClan(call);
        _ = long.TryParse(call.Text("timestamp"), CultureInfo.InvariantCulture, out long time);
        string content = call.Store.Value<string>($"SELECT content FROM message WHERE clan = {clan} AND time = {time}") ?? "";
        string? writer = Values(content, "usertag").FirstOrDefault(), request = Values(content, "request").FirstOrDefault();
        _ = int.TryParse(request, CultureInfo.InvariantCulture, out int wanted);
        long received = call.Store.Value<long>($"SELECT count(*) FROM help WHERE clan = {clan} AND time = {time}");
        if (writer == call.Player || received >= wanted || call.Store.Run($"INSERT OR IGNORE INTO help VALUES ({clan}, {time}, {call.Player})") == 0)
            throw new Refusal("there is nothing to give or to take");

        string[] pairs = content.Split("@@");
        int counter = Array.FindIndex(pairs, static pair => pair.StartsWith("received@;", StringComparison.Ordinal));
        if (counter >= 0) pairs[counter] = $"received@;{received + 1}";
        call.Store.Run($"UPDATE message SET content = {string.Join("@@", pairs)} WHERE clan = {clan} AND time = {time}");
        if (request != Gift) Mails.SendFromClan(call, writer!);
        Grants.Give(call, call.Player, "clan", request == Gift ? "ClanGift" : "ClanHelp");
        return Messages(call, clan);
    }

    static object Messages(Call call, string clan)
    {
        var messages = call.Store.All($"SELECT time, content FROM message WHERE clan = {clan} ORDER BY time DESC LIMIT {Shown}",
            static row => new { timestamp = row.GetInt64(0).ToString(CultureInfo.InvariantCulture), msgcontent = row.GetString(1) });
        messages.Reverse();
        return new { arrclanchatmsg = messages };
    }

    static string OwnClan(Call call) =>
        Clans.ClanOf(call) is not "" and var clan && clan == call.Text("clantag") ? clan : throw new Refusal("that is not your clan");

    static IEnumerable<string> Values(string content, string key) =>
        content.Split("@@").Where(pair => pair.StartsWith(key + "@;", StringComparison.Ordinal)).Select(pair => pair[(key.Length + 2)..]);
}
