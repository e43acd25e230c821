using Hopreel.Server.Social;

namespace Hopreel.Server.Simulation;

/// <summary>
/// Writes the messages of neighbours (simulated players) in their clans, and lets the neighbours help there. What they do is computed when the client of a
/// member asks for news, mail or messages, or when any player looks at the clan. So nothing runs for clans that nobody looks at. Messages and help that are
/// due later are stored with their time, and appear only then.
/// </summary>
static class NeighbourChat
{
    /// <summary>How many hours of neighbours' messages are computed at once, if nobody has looked at the clan for longer than that.</summary>
    const int MaxHoursToWrite = 24;

    /// <summary>The same for clans without real members, so that players who look at one see how many lives its members have given this week.</summary>
    const int MaxHoursWithoutPlayers = 7 * 24;

    /// <summary>
    /// About how many messages all neighbours of a clan together write per day, besides greetings, thanks and comments. Fewer in clans with few neighbours.
    /// </summary>
    const double MessagesPerDay = 10;

    /// <summary>The highest probability that a neighbour writes a message on a visit. It applies in clans with few neighbours.</summary>
    const double MaxMessageChance = .5;

    /// <summary>The share of the neighbours' messages that ask for lives.</summary>
    const double RequestShare = .3;

    /// <summary>The share of the neighbours' messages that bring a gift for all members.</summary>
    const double GiftShare = .01;

    const int HoursBetweenRequests = 4,
        Greeters = 3,
        Commenters = 2;

    /// <summary>Seconds after which the first neighbour greets a new member, even if no neighbour is playing.</summary>
    const double SecondsToGreet = 40;

    /// <summary>
    /// If a player asks for lives, the neighbours give about this share of them, if there are enough neighbours: each gives one life, and only once a day.
    /// Each life brings a carrot. "bench -- economy" shows how these carrots change what a player can do in a month.
    /// </summary>
    const double ShareOfLivesGiven = .6;

    /// <summary>
    /// If a neighbour asks for lives, the other neighbours give them one after another, this many hours apart. So real players have time to help first.
    /// </summary>
    const int HoursBetweenHelps = 3;

    const int LevelsBetweenComments = 5,
        HoursBetweenComments = 2;

    /// <summary>For how many days at the start of a month no neighbour comments on the month's ranking, because it still changes with every visit.</summary>
    const int DaysWithoutPraise = 3;

    /// <summary>Neighbours comment when a player gets among the best 100 of the month, the best 50, and so on.</summary>
    static readonly int[] praisedPlaces = [100, 50, 20, 10, 3, 1];

    static readonly string[] commentTopics = ["Talk.First", "Talk.Place", "Talk.Level", "Talk.Win"];

    /// <summary>
    /// Brings the messages of the player's clan up to date. The neighbours in the clan also give the lives that they have promised for the time until now.
    /// </summary>
    public static void BringUpToDate(Call call)
    {
        if (Clans.ClanOf(call) is not "" and var clan)
            BringUpToDate(call, clan);
    }

    /// <summary>The same for any clan, such as one that the player may want to join. Does nothing if there is no clan with this tag.</summary>
    public static void BringUpToDate(Call call, string clan)
    {
        long hour = call.UnixSeconds / 3600,
            writtenUntil = call.Store.Value<long>($"SELECT hour FROM talk WHERE clan = {clan}");
        // If the clock was far ahead for a while, forgets up to when messages were written. Otherwise, the neighbours would write nothing until that time.
        if (writtenUntil > hour + MaxHoursToWrite)
            writtenUntil = 0;
        if (writtenUntil < hour)
        {
            var members = NeighboursIn(call.Store, clan);
            bool hasPlayers = call.Store.Value<long>($"SELECT count(*) FROM player WHERE clan = {clan}") > members.Count;
            int maxHours = hasPlayers ? MaxHoursToWrite : MaxHoursWithoutPlayers;
            for (long next = Math.Max(writtenUntil + 1, hour - maxHours); next <= hour; next++)
                foreach (var member in members)
                    WriteByChance(call.Store, clan, member, members, DateTimeOffset.FromUnixTimeSeconds(next * 3600));
            call.Store.Run($"INSERT OR REPLACE INTO talk (clan, hour) SELECT tag, {hour} FROM clan WHERE tag = {clan}");
            ClanChat.DeleteOld(call, clan);
        }
        KeepPromises(call, clan);
    }

    /// <summary>Tells the clan that the player has joined, and lets some neighbours greet the player, but only once a day.</summary>
    public static void Greet(Call call, string clan)
    {
        ClanChat.ExcludeFromGifts(call, clan);
        // Deletes the message that the player has left the clan, in case they were a member before.
        call.Store.Run($"DELETE FROM message WHERE clan = {clan} AND about = {call.Player} AND topic = {ClanChat.LeftTopic}");
        if (!ClanChat.Announce(call, clan, ClanChat.JoinedTopic))
            return;
        foreach (var (place, (member, time)) in OrderByNextVisit(NeighboursIn(call.Store, clan), call.Now).Take(Greeters).Index())
            Say(call.Store, clan, member.Tag, place == 0 ? call.Now.AddSeconds(SecondsToGreet) : time, "Talk.Greet", call.Player);
    }

    /// <summary>Lets a neighbour who has just joined a player's clan say hello.</summary>
    public static void SayHello(Store store, string clan, string newcomer, DateTimeOffset time) => Say(store, clan, newcomer, time, "Talk.Hello");

    /// <summary>If the member whom the player has helped is a neighbour, lets that neighbour thank the player.</summary>
    public static void Thank(Call call, string clan, string helped)
    {
        if (NeighboursIn(call.Store, clan).Find(member => member.Tag == helped) is { } member)
            Say(call.Store, clan, member.Tag, member.NextReadingAfter(call.Now), "Talk.Thanks", call.Player);
    }

    /// <summary>
    /// Lets some neighbours promise one life each to the player, who has just asked the clan for lives. They give it when they next read the clan's messages.
    /// They are different neighbours each day.
    /// </summary>
    public static void PromiseLives(Call call, string clan, long request, int lives)
    {
        long today = call.UnixDay;
        var busy = call.Store.All(
            $"""
            SELECT promise.player FROM promise JOIN message USING (clan, time) WHERE message.player = {call.Player} AND time / 86400000 = {today}
            UNION SELECT help.player FROM help JOIN message USING (clan, time) WHERE message.player = {call.Player} AND time / 86400000 = {today}
            """,
            static row => row.GetString(0)
        );
        var friends = NeighboursIn(call.Store, clan)
            .OrderBy(member => Neighbour.SeededRandom($"{member.Tag} likes {call.Player} {today}"))
            .Take((int)Math.Round(lives * ShareOfLivesGiven));
        Promise(call.Store, clan, request, friends.Where(friend => !busy.Contains(friend.Tag)), call.Now, lives, 0);
    }

    /// <summary>The values of the player on which neighbours comment. Null if the player is in no clan.</summary>
    public static Standing? ReadStanding(Call call) =>
        Clans.ClanOf(call) is not "" and var clan
            ? call.Store.All($"SELECT level, won FROM player WHERE tag = {call.Player}", row => new Standing(clan, row.GetInt64(0), row.GetInt64(1)))[0]
            : null;

    /// <summary>
    /// Lets neighbours comment on the player's progress since "before", if the progress is remarkable and no neighbour has commented on the player in the last
    /// hours.
    /// </summary>
    public static void CommentOnProgress(Call call, Standing? before, long greatWin)
    {
        if (before == null || ReadStanding(call) is not { } now)
            return;
        int place = PlaceToPraise(call, now.Clan);
        var (topic, number) =
            place > 0 ? (place == 1 ? "Talk.First" : "Talk.Place", place)
            : now.Level / LevelsBetweenComments > before.Level / LevelsBetweenComments ? ("Talk.Level", now.Level)
            : now.Won - before.Won >= greatWin && before.Won > 0 ? ("Talk.Win", now.Won - before.Won)
            : ("", 0);
        if (topic != "" && !commentTopics.Any(comment => ClanChat.HasRecentMessage(call, now.Clan, comment, HoursBetweenComments)))
            foreach (var (member, time) in OrderByNextVisit(NeighboursIn(call.Store, now.Clan), call.Now).Take(Commenters))
                Say(call.Store, now.Clan, member.Tag, time, topic, call.Player, number);
    }

    /// <summary>
    /// The best of the <see cref="praisedPlaces"/> that the player has reached this month. 0 in the first days of the month, if the player has reached none,
    /// or if neighbours have already praised the player for this place or a better one.
    /// </summary>
    static int PlaceToPraise(Call call, string clan)
    {
        var begin = new DateTimeOffset(call.Now.Year, call.Now.Month, 1 + DaysWithoutPraise, 0, 0, 0, TimeSpan.Zero);
        if (call.Now < begin)
            return 0;
        int own = Players.PlaceInMonth(call);
        int place = praisedPlaces.LastOrDefault(place => own < place);
        return
            place > 0
            && call.Store.Value<long>(
                $"""
                SELECT count(*) FROM message WHERE clan = {clan} AND time BETWEEN {begin.ToUnixTimeMilliseconds()} AND {call.Now.AddDays(
                    1
                ).ToUnixTimeMilliseconds()}
                    AND about = {call.Player} AND topic IN ('Talk.First', 'Talk.Place') AND number <= {place}
                """
            ) == 0
            ? place
            : 0;
    }

    static void WriteByChance(Store store, string clan, Neighbour member, List<Neighbour> members, DateTimeOffset hour)
    {
        if (!member.PlaysAt(hour) || Chance("speaks") >= Math.Min(MaxMessageChance, MessagesPerDay / Neighbour.VisitsPerDay / members.Count))
            return;
        var time = hour.AddHours(Chance("minute"));
        // Stops if the member has already written at this time or later. That happens if they said hello only then, or if the clock was set back.
        if (CountSaid(time, time.AddDays(1), minRequest: 0) > 0)
            return;
        switch (Chance("kind"))
        {
            case < GiftShare:
                ClanChat.Write(store, clan, member.Tag, time, ClanChat.GiftToAll);
                break;
            case < GiftShare + RequestShare when CountSaid(time.AddHours(-HoursBetweenRequests), time, minRequest: 1) == 0:
                Promise(
                    store,
                    clan,
                    ClanChat.Write(store, clan, member.Tag, time, ClanChat.LivesPerRequest),
                    members.Where(other => other != member),
                    time,
                    ClanChat.LivesPerRequest,
                    HoursBetweenHelps
                );
                break;
            default:
                var localTime = Countries.TimeIn(member.Country, time);
                bool isUsual = Chance("topic") < .5;
                Say(
                    store,
                    clan,
                    member.Tag,
                    time,
                    isUsual ? "Talk.Any"
                        : localTime.DayOfWeek is DayOfWeek.Saturday or DayOfWeek.Sunday ? "Talk.Weekend"
                        : localTime.Hour < 11 ? "Talk.Morning"
                        : localTime.Hour >= 19 ? "Talk.Evening"
                        : "Talk.Any"
                );
                break;
        }

        long CountSaid(DateTimeOffset from, DateTimeOffset until, int minRequest) =>
            store.Value<long>(
                $"""
                SELECT count(*) FROM message WHERE clan = {clan} AND player = {member.Tag} AND request >= {minRequest}
                    AND time BETWEEN {from.ToUnixTimeMilliseconds()} AND {until.ToUnixTimeMilliseconds()}
                """
            );

        double Chance(string what) => Neighbour.SeededRandom($"{member.Tag} {what} {hour.ToUnixTimeSeconds()}");
    }

    // Writes a message with the next line of a topic. The lines are used in turn, so that none is repeated before all have been used. With which line a clan
    // starts is random.
    static void Say(Store store, string clan, string member, DateTimeOffset time, string topic, string about = "", long number = 0)
    {
        long first = (long)(Neighbour.SeededRandom($"{clan} {topic}") * 1000),
            line = store.Value<long>($"SELECT coalesce(max(line) + 1, {first}) FROM message WHERE clan = {clan} AND topic = {topic}");
        ClanChat.Write(store, clan, member, time, 0, topic, line, about, number);
    }

    /// <param name="hours">How many hours pass between the help of one neighbour and that of the next.</param>
    static void Promise(Store store, string clan, long request, IEnumerable<Neighbour> members, DateTimeOffset from, int lives, double hours)
    {
        foreach (var (i, (member, _)) in OrderByNextVisit(members, from).Take(lives).Index())
        {
            long due = member.NextReadingAfter(from.AddHours(hours * (i + 1))).ToUnixTimeSeconds();
            store.Run($"INSERT INTO promise (clan, time, player, due) VALUES ({clan}, {request}, {member.Tag}, {due})");
        }
    }

    static void KeepPromises(Call call, string clan)
    {
        long now = call.UnixSeconds;
        foreach (
            var (request, helper, time) in call.Store.All(
                $"SELECT time, player, due FROM promise WHERE clan = {clan} AND due <= {now} ORDER BY due",
                static row => (row.GetInt64(0), row.GetString(1), row.GetInt64(2))
            )
        )
            ClanChat.AnswerRequest(call with { Player = helper, Now = DateTimeOffset.FromUnixTimeSeconds(time) }, clan, request);
        call.Store.Run($"DELETE FROM promise WHERE clan = {clan} AND due <= {now}");
    }

    static IEnumerable<(Neighbour Member, DateTimeOffset Time)> OrderByNextVisit(IEnumerable<Neighbour> members, DateTimeOffset from) =>
        members.Select(member => (member, member.NextReadingAfter(from))).OrderBy(static visit => visit.Item2);

    static List<Neighbour> NeighboursIn(Store store, string clan) =>
        store.All($"SELECT tag, nick, country FROM neighbour WHERE clan = {clan} ORDER BY tag", Neighbour.Read);

    /// <param name="Won">All coins that the player has ever won at the slot machine.</param>
    public sealed record Standing(string Clan, long Level, long Won);
}
