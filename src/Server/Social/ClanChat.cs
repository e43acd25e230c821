using System.Globalization;
using Hopreel.Server.World;

namespace Hopreel.Server.Social;

/// <summary>
/// What the members of a clan tell each other: requests for lives, gifts for all, and words. The server writes all of it itself, so nobody
/// speaks for another, asks for more than he may, or gives away what he has not bought.
/// </summary>
static class ClanChat
{
    /// <summary>A message that asks for so many lives is a gift to all others.</summary>
    public const int Gift = 99;

    const int Shown = 100, Words = 0, Request = 1;

    const int Lives = 5, LivesWithPass = 8, SecondsBetweenRequests = 4 * 3600, MustWait = 101, IsDone = 102;

    /// <summary>Milliseconds.</summary>
    const long Day = Call.SecondsADay * 1000;

    /// <summary>Whoever asks once more is heard anew.</summary>
    const long RequestLasts = Day;

    /// <summary>A player leaves no more on one day, whatever his save says that he has bought. The others come later.</summary>
    const int GiftsADay = 5;

    /// <summary>So often a day help brings coins. Who stays in his clan is asked less often.</summary>
    const int PaidHelpsADay = 10;

    const string PackForHelp = "ClanHelp";

    /// <summary>What is said of a player who has joined or is gone, as players say nothing themselves.</summary>
    public const string Came = "Clan.Came", Left = "Clan.Left", SentAway = "Clan.SentAway";

    /// <summary>What brings a gift to the clan of whoever buys it, by its key in offers.json.</summary>
    public static readonly string[] GiftsForAll = ["team_gift", "battle_pass_999"];

    public static object Read(Call call)
    {
        string clan = OwnClan(call);
        ClanTalk.GoOn(call);
        return Messages(call, clan);
    }

    /// <summary>Asks the others for lives. Nothing else can be said by hand.</summary>
    public static object Post(Call call)
    {
        string clan = OwnClan(call);
        if (call.Number("msgtype") != Request) throw new Refusal("only requests for lives can be posted");
        if (Pause(call) > 0) throw new Refusal("it is too early to ask again", MustWait);
        var pass = DateTimeOffset.FromUnixTimeMilliseconds(call.Store.Value<long>($"SELECT pass FROM player WHERE tag = {call.Player}"));
        int lives = (pass.Year, pass.Month) == (call.Now.Year, call.Now.Month) ? LivesWithPass : Lives;
        ClanTalk.Answer(call, clan, Write(call.Store, clan, call.Player, call.Now, lives), lives);
        call.Store.Run($"UPDATE player SET asked = {call.Second} WHERE tag = {call.Player}");
        return Messages(call, clan);
    }

    /// <summary>Leaves a gift in the player's clan for each that his save has bought and that lies in none yet.</summary>
    /// <param name="bought">How many he has ever bought.</param>
    public static void LeaveGifts(Call call, long bought)
    {
        long left = call.Store.Value<long>($"SELECT gifts FROM player WHERE tag = {call.Player}");
        if (bought <= left) return;
        // Less than none: damage has taken the number, and those lie there already.
        if (left >= 0 && Clans.ClanOf(call) is not "" and var clan)
        {
            var givers = call.Store.All(
                $"SELECT player FROM message WHERE (clan = {clan} OR player = {call.Player}) AND request = {Gift} AND time > {call.Millisecond - Day}", static row => row.GetString(0));
            bought = Math.Min(bought, left + Math.Max(GiftsADay - givers.Count(giver => Households.AreOne(call, giver)), 0));
            for (long i = left; i < bought; i++) Write(call.Store, clan, call.Player, call.Now, Gift);
        }
        call.Store.Run($"UPDATE player SET gifts = {bought} WHERE tag = {call.Player}");
    }

    /// <summary>Answers a request for lives, or takes a gift that somebody left for the clan. Each of the others does so once.</summary>
    public static object SendLife(Call call)
    {
        string clan = OwnClan(call);
        _ = long.TryParse(call.Text("timestamp"), CultureInfo.InvariantCulture, out long time);
        if (Help(call, clan, time) is not var (writer, request)) throw new Refusal("there is nothing to give or to take", IsDone);
        bool isGift = request == Gift;
        if (isGift || PaidHelpsToday(call) < PaidHelpsADay) Grants.Give(call, call.Player, "clan", isGift ? "ClanGift" : PackForHelp);
        if (!isGift) ClanTalk.Thank(call, clan, writer);
        return Messages(call, clan);
    }

    /// <summary>The caller answers a message: whoever asks for lives gets one. Null if it is not open to him, or not any more.</summary>
    public static (string Writer, int Request)? Help(Call call, string clan, long time)
    {
        var open = call.Store.All(
            $"""
            SELECT player, request FROM message WHERE clan = {clan} AND time = {time} AND player <> {call.Player} AND (request = {Gift} OR (
                time > {call.Millisecond - RequestLasts} AND request > (SELECT count(*) FROM help WHERE help.clan = message.clan AND help.time = message.time)))
            """,
            static row => (row.GetString(0), row.GetInt32(1)));
        if (open is not [var (writer, request)] || call.Store.Run($"INSERT OR IGNORE INTO help VALUES ({clan}, {time}, {call.Player}, 0)") == 0) return null;
        if (request != Gift) Mails.SendFromClan(call, writer);
        return (writer, request);
    }

    /// <summary>How many lives those have got who have asked for some in the last days.</summary>
    public static long CountHelps(Call call, string clan, int days) => call.Store.Value<long>($"""
        SELECT count(*) FROM help JOIN message USING (clan, time) WHERE clan = {clan} AND time > {call.Millisecond - days * Day} AND request <> {Gift}
        """);

    /// <summary>Whoever comes later has no part in the gifts that lie there.</summary>
    public static void MissGifts(Call call, string clan) =>
        call.Store.Run($"INSERT OR IGNORE INTO help SELECT clan, time, {call.Player}, 1 FROM message WHERE clan = {clan} AND request = {Gift} AND time <= {call.Millisecond}");

    /// <summary>Returns the message's time, which no other of the clan has.</summary>
    /// <param name="request">How many lives he asks for; <see cref="Gift"/>, or 0 for words.</param>
    /// <param name="about">Whose name is in them.</param>
    public static long Write(
        Store store, string clan, string writer, DateTimeOffset at, int request, string topic = "", long line = 0, string about = "", long number = 0)
    {
        long time = at.ToUnixTimeMilliseconds();
        while (store.Run($"INSERT OR IGNORE INTO message VALUES ({clan}, {time}, {writer}, {request}, {topic}, {line}, {about}, {number})") == 0) time++;
        return time;
    }

    /// <summary>Tells the clan something about the player that nobody has said. Whoever comes and goes is news once a day: false if he has been.</summary>
    public static bool Announce(Call call, string clan, string topic)
    {
        if (HasHeard(call, clan, topic, 24)) return false;
        Write(call.Store, clan, call.Player, call.Now, 0, topic, about: call.Player);
        return true;
    }

    /// <summary>Whether somebody has said such a thing about the player in the last hours, or is about to.</summary>
    public static bool HasHeard(Call call, string clan, string topic, int hours) => call.Store.Value<long>($"""
        SELECT count(*) FROM message WHERE clan = {clan} AND about = {call.Player} AND topic = {topic} AND time > {call.Now.AddHours(-hours).ToUnixTimeMilliseconds()}
        """) > 0;

    /// <summary>How often somebody has asked, given or come since the player last looked, or talked about him; of what is older than a day, nothing.</summary>
    public static long CountNews(Call call) => call.Store.Value<long>($"""
        SELECT count(*) FROM message JOIN player ON player.clan = message.clan
        WHERE tag = {call.Player} AND message.player <> tag AND time > max(looked, {call.Millisecond - RequestLasts}) AND time <= {call.Millisecond}
            AND (request > 0 OR about = tag OR topic IN ('Talk.Hello', {Came}))
        """);

    static object Messages(Call call, string clan)
    {
        call.Store.Run($"UPDATE player SET looked = {call.Millisecond} WHERE tag = {call.Player}");
        // However much is said meanwhile, whoever waits for lives stays in sight for a day, and so do gifts.
        var messages = call.Store.All(
            $"""
            WITH visible AS (
                SELECT message.*, own.player IS NOT NULL AS answered, EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = message.player) AS speaks,
                    (SELECT count(*) FROM help WHERE help.clan = message.clan AND help.time = message.time) AS received
                FROM message LEFT JOIN help AS own ON own.clan = message.clan AND own.time = message.time AND own.player = {call.Player}
                WHERE message.clan = {clan} AND message.time < {call.Millisecond + 1000} AND own.missed IS NOT 1
                    AND (request IN (0, {Gift}) OR message.time > {call.Millisecond - RequestLasts})
            )
            SELECT time, writer.tag, writer.nick, request, topic, line, coalesce(nullif(other.nick, ''), 'Guest#' || other.tag, ''), number, received, answered, writer.avatar, speaks
            FROM (
                SELECT * FROM (SELECT * FROM visible ORDER BY time DESC LIMIT {Shown})
                UNION SELECT * FROM visible WHERE time > {call.Millisecond - RequestLasts} AND (request = {Gift} OR request > received)
            ) AS shown JOIN player AS writer ON writer.tag = shown.player LEFT JOIN player AS other ON other.tag = about
            ORDER BY time
            """,
            static row => new
            {
                timestamp = row.GetInt64(0).ToString(CultureInfo.InvariantCulture),
                avatar = row.GetString(10),
                msgcontent = Pairs([
                    ("usertag", row.GetString(1)), ("usernick", row.GetString(2)), .. row.GetInt32(3) == 0
                        ? ((string, object)[])[("type", Words), ("topic", row.GetString(4)), ("line", row.GetInt64(5)), ("about", row.GetString(6)), ("number", row.GetInt64(7))]
                        : [("type", Request), ("received", row.GetInt64(8)), ("request", row.GetInt64(3)), ("answered", row.GetInt64(9)), .. row.GetBoolean(11) ? ((string, object)[])[("speaks", 1)] : []],
                ]),
            });
        return new { arrclanchatmsg = messages, pause = Pause(call) };
    }

    /// <summary>"key@;value" joined by "@@". No value can hold either sign: behind each "@" in it stands a letter without width.</summary>
    static string Pairs((string Key, object Value)[] pairs) =>
        string.Join("@@", pairs.Select(static pair => $"{pair.Key}@;{$"{pair.Value}".Replace("@", "@\u200b", StringComparison.Ordinal)}"));

    // A grant's number tells when it was given.
    static long PaidHelpsToday(Call call) => call.Store.Value<long>(
        $"SELECT count(*) FROM grant WHERE player = {call.Player} AND pack = {PackForHelp} AND number BETWEEN {call.Millisecond - Day} AND {call.Millisecond + Day}");

    /// <summary>Seconds that the player has to wait before he may ask for lives again.</summary>
    static long Pause(Call call)
    {
        long since = call.Second - call.Store.Value<long>($"SELECT asked FROM player WHERE tag = {call.Player}");
        // A clock that was ahead for a while keeps nobody waiting.
        return since < 0 ? 0 : Math.Max(0, SecondsBetweenRequests - since);
    }

    static string OwnClan(Call call) =>
        Clans.ClanOf(call) is not "" and var clan && clan == call.Text("clantag") ? clan : throw new Refusal("that is not your clan");
}
