/*
 * Fills a server on a temporary database with players, then times requests in two ways.
 * MeasureAsync logs everyone in, names them, groups them into clans and sends each a trigger, in
 * that order, since later steps need the sessions and clan tags of earlier ones. It then times one
 * kind of request after another, and at last sends bursts of requests, moving the clock by an hour
 * before each measured one. All keeps results in the order of its input, so index i means the same
 * player throughout.
 */
using System.Diagnostics;
using Hopreel.Server;

namespace Hopreel.Bench;

/// <summary>
/// Measures a game server with 10,000 players from all countries, all of them in clans and in a tournament: its slowest kind of request, and many
/// requests at once at a full hour.
/// </summary>
static class CrowdFigures
{
    const int Players = 10_000,
        RequestsAtOnce = 1000,
        PlayersPerClan = 50,
        CountryCount = 240,
        ListKinds = 17,
        Hours = 3,
        SessionsPerKind = 30;

    /// <summary>
    /// Half past the hour, so that each hour added later crosses exactly one full hour: from 12:30
    /// to 13:30 it passes 13:00.
    /// </summary>
    static readonly DateTimeOffset monday = new(2030, 5, 6, 12, 30, 0, TimeSpan.Zero);

    public static IEnumerable<Figure> Measure() => TemporaryDatabase.Use(MeasureAsync);

    static async Task<Figure[]> MeasureAsync(string databaseFile)
    {
        var clock = new MovedClock { Now = monday };
        using var server = RunningServer.Start(databaseFile, clock: clock);
        using var connection = new ServerConnection(server.Address);
        string[] sessions = await All(Enumerable.Range(0, Players), connection.LogIn);
        await All(Enumerable.Range(0, Players), i =>
            connection.Send("social.saveusernick", $$"""{"nick":"Rabbit {{i}}","country":{{i % CountryCount}}}""", sessions[i])
        );
        // The first player of each block of 50 founds a clan: clan 3 is founded by player 150, and
        // players 151 to 199 join it below.
        string[] clans = await All(Enumerable.Range(0, Players / PlayersPerClan), async i =>
            (string)(await connection.Post("social.clancreate", $$$"""{"claninfo":{"name":"Burrow {{{i}}}"}}""", sessions[i * PlayersPerClan]))["clantag"]!
        );
        await All(Enumerable.Range(0, Players).Where(static i => i % PlayersPerClan > 0), i =>
            connection.Send("social.clanjoinleft", $$"""{"clantag":"{{clans[i / PlayersPerClan]}}","join":true}""", sessions[i])
        );
        await All(sessions, session => connection.Send("social.remotetrigger", """{"triggertype":1}""", session));

        // The tag of the last clan, quoted for JSON. Its players are 9,950 to 9,999, so the last
        // 30 sessions, which are measured, ask about their own clan.
        string own = $"\"{clans[^1]}\"",
            search = "\"search\":\"bit 7\"";
        (string Path, string Body)[] requests =
        [
            ("social.requestuserprofile", """{"usertag":"MAPLE"}"""),
            ("social.saveusernick", """{"nick":"Rabbit","country":1}"""),
            ("social.followsomeone", """{"someonetag":["MAPLE"]}"""),
            ("social.requestfriendlist", "{}"),
            ("facebook.playerlist", """{"count":35}"""),
            ("social.requestclaninfo", $$"""{"clantorequesttag":{{own}}}"""),
            ("social.requestclanmemberlist", $$"""{"clantorequesttag":{{own}}}"""),
            ("social.requestclanchatmsg", $$"""{"clantag":{{own}}}"""),
            ("state.load", "{}"),
            ("state.check", "{}"),
            ("mails.fetchlist", "{}"),
            .. Enumerable.Range(0, ListKinds).Select(kind => ("social.personalrank", $$"""{"listtype":{{kind}},{{search}}}""")),
            .. Enumerable.Range(0, ListKinds).Select(kind => ("social.requestclanranklist", $$"""{"listType":{{kind}},{{search}}}""")),
            .. Enumerable.Range(1, 6).Select(trigger => ("social.remotetrigger", $$"""{"triggertype":{{trigger}}}""")),
        ];
        // Warms up the server with each kind of request.
        foreach (var (path, body) in requests)
            await connection.TimeOf(path, body, sessions[..SessionsPerKind]);
        var slowest = (Time: 0.0, Request: "");
        foreach (var (path, body) in requests)
        {
            // Takes the last 30 sessions, not the first 30 of the warm-up, so that anything kept
            // for those players cannot shorten the time.
            double time = await connection.TimeOf(path, body, sessions[^SessionsPerKind..]);
            if (time > slowest.Time)
                slowest = (time, path);
        }

        var hours = new double[Hours];
        // The first round, number -1, is not measured. It only opens the connections.
        for (int hour = -1; hour < Hours; hour++)
        {
            // Moves the clock before the timer starts, so that the burst brings the first requests
            // of the new hour.
            if (hour >= 0)
                clock.Now += TimeSpan.FromHours(1);
            long begin = Stopwatch.GetTimestamp();
            await Task.WhenAll(sessions.Take(RequestsAtOnce).Select(session => connection.Send("state.load", "{}", session)));
            if (hour >= 0)
                hours[hour] = Stopwatch.GetElapsedTime(begin).TotalMilliseconds;
        }
        return
        [
            new($"slowest kind of request, {Players} players in a tournament, 90th percentile: {slowest.Request}", slowest.Time, "ms", 10),
            new($"{RequestsAtOnce} requests at once at a full hour, players in all countries", Figure.Median(hours), "ms", 500),
        ];
    }

    static async Task<TResult[]> All<T, TResult>(IEnumerable<T> all, Func<T, Task<TResult>> ask)
    {
        // A portion starts only when the whole one before it has finished, so at most 1,000 calls
        // run at once. One failed call fails them all.
        var results = new List<TResult>();
        foreach (var part in all.Chunk(RequestsAtOnce))
            results.AddRange(await Task.WhenAll(part.Select(ask)));
        return [.. results];
    }
}
