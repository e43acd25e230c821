using System.Globalization;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>
/// The messages of a clan: requests for lives, gifts to all members, and texts. The server writes all of them itself. So nobody can write in another player's
/// name, ask for too many lives, or give away what they have not bought.
/// </summary>
static class ClanChat
{
    /// <summary>A message that asks for this many lives is a gift to all other members instead.</summary>
    public const int GiftToAll = 99;

    const int MaxMessages = 100,
        TypeText = 0,
        TypeRequest = 1;

    /// <summary>How many lives a player can ask for at once. The game's ClanChatView has the same numbers, because its button shows them.</summary>
    public const int LivesPerRequest = 5;

    const int LivesPerRequestWithPass = 8,
        SecondsBetweenRequests = 4 * 3600;

    /// <summary>An error code: the player has to wait before they can ask for lives again.</summary>
    const int TooEarly = 101;

    /// <summary>An error code: the caller cannot answer this message.</summary>
    const int NotAnswerable = 102;

    /// <summary>For how many days all messages are kept. Neighbours look at those of a month, so that they do not praise a player twice for a place.</summary>
    const int DaysKept = 31;

    const long MillisecondsPerDay = Call.SecondsPerDay * 1000;

    /// <summary>For how many milliseconds a request for lives can be answered.</summary>
    const long RequestLifetime = MillisecondsPerDay;

    /// <summary>How many gifts a player can leave in the clan per day. If the save says that they have bought more, the others follow on later days.</summary>
    const int MaxGiftsPerDay = 5;

    /// <summary>How many times a day a player gets coins for helping. Helping more often still sends lives.</summary>
    const int MaxPaidHelpsPerDay = 10;

    const string PackForHelp = "ClanHelp";

    /// <summary>Topic of the message that a player has joined the clan.</summary>
    public const string JoinedTopic = "Clan.Came";

    /// <summary>Topic of the message that a player has left the clan.</summary>
    public const string LeftTopic = "Clan.Left";

    /// <summary>Topic of the message that the founder has removed a player from the clan.</summary>
    public const string RemovedTopic = "Clan.SentAway";

    /// <summary>Products whose purchase also brings a gift to the buyer's clan, by their keys in offers.json.</summary>
    public static readonly string[] ProductsWithGift = ["team_gift", "battle_pass_999"];

    /// <summary>SQL that creates a view of the gifts that each player can still open in their clan.</summary>
    public static readonly string UnopenedGiftView = $"""
        CREATE TEMP VIEW unopened_gift AS SELECT message.clan, time, tag AS player
        FROM player JOIN message ON message.clan = player.clan AND request = {GiftToAll} AND message.player <> tag
        WHERE NOT EXISTS (SELECT * FROM help WHERE help.clan = message.clan AND help.time = message.time AND help.player = tag)
        """;

    public static object Read(Call call)
    {
        string clan = RequireOwnClan(call);
        NeighbourChat.BringUpToDate(call);
        return ReadMessages(call, clan);
    }

    /// <summary>Asks the other members for lives. Players can post nothing else.</summary>
    public static object Post(Call call)
    {
        string clan = RequireOwnClan(call);
        if (call.Number("msgtype") != TypeRequest)
            throw new Refusal("only requests for lives can be posted");
        if (SecondsUntilNextRequest(call) > 0)
            throw new Refusal("it is too early to ask again", TooEarly);
        var pass = DateTimeOffset.FromUnixTimeMilliseconds(call.Store.Value<long>($"SELECT pass FROM player WHERE tag = {call.Player}"));
        int lives = (pass.Year, pass.Month) == (call.Now.Year, call.Now.Month) ? LivesPerRequestWithPass : LivesPerRequest;
        NeighbourChat.PromiseLives(call, clan, Write(call.Store, clan, call.Player, call.Now, lives), lives);
        call.Store.Run($"UPDATE player SET asked = {call.UnixSeconds} WHERE tag = {call.Player}");
        return ReadMessages(call, clan);
    }

    /// <summary>
    /// Leaves gifts in the player's clan: one for each gift that the player has bought for a clan, according to their save, and that was not left before.
    /// Gifts that the player bought while in no clan are lost.
    /// </summary>
    /// <param name="bought">How many gifts to clans the player has ever bought.</param>
    public static void PostBoughtGifts(Call call, long bought)
    {
        long posted = call.Store.Value<long>($"SELECT gifts FROM player WHERE tag = {call.Player}");
        if (bought <= posted)
            return;
        // -1 means that this database has lost the number (see DataLoss). All gifts that the save contains by now then count as delivered.
        if (posted >= 0 && Clans.ClanOf(call) is not "" and var clan)
        {
            var givers = call.Store.All(
                $"""
                SELECT player FROM message
                WHERE (clan = {clan} OR player = {call.Player}) AND request = {GiftToAll}
                    AND time BETWEEN {call.UnixMilliseconds - MillisecondsPerDay} AND {call.UnixMilliseconds + MillisecondsPerDay}
                """,
                static row => row.GetString(0)
            );
            bought = Math.Min(bought, posted + Math.Max(MaxGiftsPerDay - givers.Count(giver => AddressGroups.MayBeSamePerson(call, giver)), 0));
            for (long i = posted; i < bought; i++)
                Write(call.Store, clan, call.Player, call.Now, GiftToAll);
        }
        call.Store.Run($"UPDATE player SET gifts = {bought} WHERE tag = {call.Player}");
    }

    /// <summary>
    /// Gives a life to a member who has asked for some, or accepts a gift that a member has left for the clan. Each of the other members can do so once for
    /// each message.
    /// </summary>
    public static object SendLife(Call call)
    {
        string clan = RequireOwnClan(call);
        _ = long.TryParse(call.Text("timestamp"), CultureInfo.InvariantCulture, out long time);
        if (AnswerRequest(call, clan, time) is not var (writer, request))
            throw new Refusal("this message cannot be answered, or not any more", NotAnswerable);
        bool isGift = request == GiftToAll;
        if (isGift || PaidHelpsToday(call) < MaxPaidHelpsPerDay)
            Grants.Give(call, call.Player, "clan", isGift ? "ClanGift" : PackForHelp);
        if (!isGift)
            NeighbourChat.Thank(call, clan, writer);
        return ReadMessages(call, clan);
    }

    /// <summary>
    /// Records that the caller answers a message. If the message asks for lives, its writer gets one. Returns null if the caller cannot answer this message,
    /// for example because they already have.
    /// </summary>
    public static (string Writer, int Request)? AnswerRequest(Call call, string clan, long time)
    {
        long oldestOpen = call.UnixMilliseconds - RequestLifetime;
        var open = call.Store.All(
            $"""
            SELECT player, request FROM message WHERE clan = {clan} AND time = {time} AND player <> {call.Player} AND (request = {GiftToAll} OR (
                time > {oldestOpen} AND request > (SELECT count(*) FROM help WHERE help.clan = message.clan AND help.time = message.time)))
            """,
            static row => (row.GetString(0), row.GetInt32(1))
        );
        if (open is not [var (writer, request)])
            return null;
        if (call.Store.Run($"INSERT OR IGNORE INTO help (clan, time, player, missed) VALUES ({clan}, {time}, {call.Player}, 0)") == 0)
            return null;
        if (request != GiftToAll)
        {
            Mails.SendClanLife(call, writer);
            call.Store.Run($"UPDATE clan SET lives_given = lives_given + 1 WHERE tag = {clan}");
        }
        return (writer, request);
    }

    /// <summary>How many lives members have given in answer to the requests of the last days.</summary>
    public static long CountHelps(Call call, string clan, int days)
    {
        long since = call.UnixMilliseconds - days * MillisecondsPerDay;
        return call.Store.Value<long>(
            $"SELECT count(*) FROM help JOIN message USING (clan, time) WHERE clan = {clan} AND time > {since} AND request <> {GiftToAll}"
        );
    }

    /// <summary>Excludes the player, who has just joined, from the gifts that were left in the clan before.</summary>
    public static void ExcludeFromGifts(Call call, string clan) =>
        call.Store.Run(
            $"""
            INSERT OR IGNORE INTO help (clan, time, player, missed)
            SELECT clan, time, {call.Player}, 1 FROM message WHERE clan = {clan} AND request = {GiftToAll} AND time <= {call.UnixMilliseconds}
            """
        );

    /// <summary>Stores a message. Returns its time in milliseconds, which no other message of the clan has.</summary>
    /// <param name="request">How many lives the writer asks for, or <see cref="GiftToAll"/>, or 0 for a text.</param>
    /// <param name="about">The tag of the player whose name is in the text.</param>
    public static long Write(
        Store store,
        string clan,
        string writer,
        DateTimeOffset at,
        int request,
        string topic = "",
        long line = 0,
        string about = "",
        long number = 0
    )
    {
        long time = at.ToUnixTimeMilliseconds();
        while (!TryWrite())
            time++;
        return time;

        bool TryWrite() =>
            store.Run(
                $"""
                INSERT OR IGNORE INTO message (clan, time, player, request, topic, line, about, number)
                VALUES ({clan}, {time}, {writer}, {request}, {topic}, {line}, {about}, {number})
                """
            ) > 0;
    }

    /// <summary>Deletes old messages, but keeps as many of them as the chat can show, because the clan may have no newer ones.</summary>
    public static void DeleteOld(Call call, string clan) =>
        call.Store.Run(
            $"""
            DELETE FROM message WHERE clan = {clan} AND time <= (
                SELECT time FROM message WHERE clan = {clan} AND time < {call.UnixMilliseconds - DaysKept * MillisecondsPerDay} AND request IN (0, {GiftToAll})
                ORDER BY time DESC LIMIT 1 OFFSET {MaxMessages})
            """
        );

    /// <summary>
    /// Writes a message from the server about the player, for example that they have joined. Does so only once a day for each topic, and returns false
    /// otherwise.
    /// </summary>
    public static bool Announce(Call call, string clan, string topic)
    {
        if (HasRecentMessage(call, clan, topic, 24))
            return false;
        Write(call.Store, clan, call.Player, call.Now, 0, topic, about: call.Player);
        return true;
    }

    /// <summary>
    /// Whether the clan has a message with this topic about the player from the last hours, or one that will appear within a day. Later ones were written while
    /// the clock was ahead.
    /// </summary>
    public static bool HasRecentMessage(Call call, string clan, string topic, int hours)
    {
        long since = call.Now.AddHours(-hours).ToUnixTimeMilliseconds(),
            until = call.UnixMilliseconds + MillisecondsPerDay;
        return call.Store.Value<long>(
                $"SELECT count(*) FROM message WHERE clan = {clan} AND about = {call.Player} AND topic = {topic} AND time BETWEEN {since} AND {until}"
            ) > 0;
    }

    /// <summary>
    /// Counts the gifts that the player has not opened yet, and the requests, new members and texts about the player since they last read the clan's messages.
    /// Of these, leaves out what is older than a day.
    /// </summary>
    public static long CountNews(Call call)
    {
        long now = call.UnixMilliseconds;
        return call.Store.Value<long>(
            $"""
            SELECT count(*) + (SELECT count(*) FROM unopened_gift WHERE player = {call.Player} AND time <= {now})
            FROM message JOIN player ON player.clan = message.clan
            WHERE tag = {call.Player} AND message.player <> tag AND time > max(looked, {now - RequestLifetime}) AND time <= {now}
                AND request <> {GiftToAll} AND (request > 0 OR about = tag OR topic IN ('Talk.Hello', {JoinedTopic}))
            """
        );
    }

    static object ReadMessages(Call call, string clan)
    {
        call.Store.Run($"UPDATE player SET looked = {call.UnixMilliseconds} WHERE tag = {call.Player}");
        // Returns the newest messages. Also returns all open requests and all gifts that the player has not opened yet, however many messages came after them.
        // "NOT MATERIALIZED" keeps SQLite from reading all messages of the clan first.
        var messages = call.Store.Records<Message>(
            $"""
            WITH visible AS NOT MATERIALIZED (
                SELECT message.*, own.player IS NOT NULL AS answered
                FROM message LEFT JOIN help AS own ON own.clan = message.clan AND own.time = message.time AND own.player = {call.Player}
                WHERE message.clan = {clan} AND message.time < {call.UnixMilliseconds + 1000} AND own.missed IS NOT 1
                    AND (request IN (0, {GiftToAll}) OR message.time > {call.UnixMilliseconds - RequestLifetime})
            )
            SELECT visible.*, writer.nick, writer.avatar, EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = writer.tag) AS speaks,
                coalesce(nullif(other.nick, ''), 'Guest#' || other.tag, '') AS aboutnick,
                iif(request = 0, 0, (SELECT count(*) FROM help WHERE help.clan = visible.clan AND help.time = visible.time)) AS received
            FROM visible JOIN player AS writer ON writer.tag = visible.player LEFT JOIN player AS other ON other.tag = about
            WHERE time >= coalesce((SELECT time FROM visible ORDER BY time DESC LIMIT 1 OFFSET {MaxMessages - 1}), 0)
                OR time > {call.UnixMilliseconds - RequestLifetime} AND request > received
                OR time IN (SELECT time FROM unopened_gift WHERE player = {call.Player})
            ORDER BY time
            """
        );
        return new
        {
            // Formatted only when the response is written, so that no other request has to wait for it.
            arrclanchatmsg = messages.Select(Format),
            pause = SecondsUntilNextRequest(call),
            online = Players.CountOnline(call, clan),
        };
    }

    static object Format(Message message) =>
        new
        {
            timestamp = message.Time.ToString(CultureInfo.InvariantCulture),
            avatar = message.Avatar,
            msgcontent = JoinPairs([
                ("usertag", message.Player),
                ("usernick", message.Nick),
                .. message.Request == 0
                    ? ((string, object)[])
                        [("type", TypeText), ("topic", message.Topic), ("line", message.Line), ("about", message.AboutNick), ("number", message.Number)]
                    :
                    [
                        ("type", TypeRequest),
                        ("received", message.Received),
                        ("request", message.Request),
                        ("answered", message.Answered),
                        .. message.Speaks == 1 ? ((string, object)[])[("speaks", 1)] : [],
                    ],
            ]),
        };

    /// <summary>
    /// Joins the pairs as "key@;value", with "@@" between them. Values cannot contain these separators: a zero-width space is inserted after each "@" in
    /// them.
    /// </summary>
    static string JoinPairs((string Key, object Value)[] pairs) =>
        string.Join("@@", pairs.Select(static pair => $"{pair.Key}@;{$"{pair.Value}".Replace("@", "@\u200b", StringComparison.Ordinal)}"));

    // Counts how often the player has got coins for helping within a day. The number of a grant is the Unix time at which it was given, in milliseconds.
    static long PaidHelpsToday(Call call) =>
        call.Store.Value<long>(
            $"""
            SELECT count(*) FROM grant WHERE player = {call.Player} AND pack = {PackForHelp}
            AND number BETWEEN {call.UnixMilliseconds - MillisecondsPerDay} AND {call.UnixMilliseconds + MillisecondsPerDay}
            """
        );

    /// <summary>Seconds until the player may ask for lives again.</summary>
    static long SecondsUntilNextRequest(Call call)
    {
        long since = call.UnixSeconds - call.Store.Value<long>($"SELECT asked FROM player WHERE tag = {call.Player}");
        // If the clock was ahead when the player last asked, the player need not wait.
        return since < 0 ? 0 : Math.Max(0, SecondsBetweenRequests - since);
    }

    static string RequireOwnClan(Call call) =>
        Clans.ClanOf(call) is not "" and var clan && clan == call.Text("clantag") ? clan : throw new Refusal("that is not your clan");

    /// <summary>A message as the caller sees it.</summary>
    /// <param name="Player">The tag of the writer.</param>
    /// <param name="Nick">The name of the writer.</param>
    /// <param name="Received">How many members have answered the message.</param>
    /// <param name="Answered">1 if the caller is one of them.</param>
    /// <param name="Speaks">1 if the writer is a neighbour (a simulated player).</param>
    sealed record Message(
        long Time,
        string Player,
        string Nick,
        string Avatar,
        long Request,
        string Topic,
        long Line,
        string AboutNick,
        long Number,
        long Received,
        long Answered,
        long Speaks
    );
}
