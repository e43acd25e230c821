using System.Diagnostics;
using Hopreel.Server;

namespace Hopreel.Bench;

/// <summary>Ten thousand players from all countries, in two hundred clans, and all of them in a tournament: what each question costs, and the turn of the hour.</summary>
static class CrowdFigures
{
    const int Players = 10_000, AtOnce = 1000, OfClan = 50, Countries = 240, Lists = 17, Hours = 3, AskedEach = 30;

    static readonly DateTimeOffset monday = new(2030, 5, 6, 12, 30, 0, TimeSpan.Zero);

    public static IEnumerable<Figure> Measure() => ServerRecords.For(MeasureAsync);

    static async Task<Figure[]> MeasureAsync(string records)
    {
        var clock = new MovedClock { Now = monday };
        using var server = RunningServer.Start(records, clock: clock);
        using var line = new ServerLine(server.Address);
        string[] sessions = await All(Enumerable.Range(0, Players), line.LogIn);
        await All(Enumerable.Range(0, Players), i => line.Send("social.saveusernick", $$"""{"nick":"Rabbit {{i}}","country":{{i % Countries}}}""", sessions[i]));
        string[] clans = await All(Enumerable.Range(0, Players / OfClan), async i =>
            (string)(await line.Post("social.clancreate", $$$"""{"claninfo":{"name":"Burrow {{{i}}}"}}""", sessions[i * OfClan]))["clantag"]!);
        await All(Enumerable.Range(0, Players).Where(static i => i % OfClan > 0),
            i => line.Send("social.clanjoinleft", $$"""{"clantag":"{{clans[i / OfClan]}}","join":true}""", sessions[i]));
        await All(sessions, session => line.Send("social.remotetrigger", """{"triggertype":1}""", session));

        string own = $"\"{clans[^1]}\"", search = "\"search\":\"bit 7\"";
        (string Path, string Body)[] questions =
        [
            ("social.requestuserprofile", """{"usertag":"MAPLE"}"""), ("social.saveusernick", """{"nick":"Rabbit","country":1}"""),
            ("social.followsomeone", """{"someonetag":["MAPLE"]}"""), ("social.requestfriendlist", "{}"), ("facebook.playerlist", """{"count":35}"""),
            ("social.requestclaninfo", $$"""{"clantorequesttag":{{own}}}"""), ("social.requestclanmemberlist", $$"""{"clantorequesttag":{{own}}}"""),
            ("social.requestclanchatmsg", $$"""{"clantag":{{own}}}"""), ("state.load", "{}"), ("state.check", "{}"), ("mails.fetchlist", "{}"),
            .. Enumerable.Range(0, Lists).Select(kind => ("social.personalrank", $$"""{"listtype":{{kind}},{{search}}}""")),
            .. Enumerable.Range(0, Lists).Select(kind => ("social.requestclanranklist", $$"""{"listType":{{kind}},{{search}}}""")),
            .. Enumerable.Range(1, 6).Select(trigger => ("social.remotetrigger", $$"""{"triggertype":{{trigger}}}""")),
        ];
        // A server has answered each kind of question before.
        foreach (var (path, body) in questions) await line.TimeOf(path, body, sessions[..AskedEach]);
        var slowest = (Time: 0.0, Question: "");
        foreach (var (path, body) in questions)
        {
            double time = await line.TimeOf(path, body, sessions[^AskedEach..]);
            if (time > slowest.Time) slowest = (time, path);
        }

        var hours = new double[Hours];
        for (int hour = -1; hour < Hours; hour++)
        {
            if (hour >= 0) clock.Now += TimeSpan.FromHours(1); // the first time opens the lines
            long begin = Stopwatch.GetTimestamp();
            await Task.WhenAll(sessions.Take(AtOnce).Select(session => line.Send("state.load", "{}", session)));
            if (hour >= 0) hours[hour] = Stopwatch.GetElapsedTime(begin).TotalMilliseconds;
        }
        return
        [
            new($"the slowest question, {Players} players in a tournament, 9 of 10 times: {slowest.Question}", slowest.Time, "ms", 10),
            new($"{AtOnce} calls at a full hour, all countries inhabited", Figure.Median(hours), "ms", 500),
        ];
    }

    static async Task<TResult[]> All<T, TResult>(IEnumerable<T> all, Func<T, Task<TResult>> ask)
    {
        var answers = new List<TResult>();
        foreach (var some in all.Chunk(AtOnce)) answers.AddRange(await Task.WhenAll(some.Select(ask)));
        return [.. answers];
    }
}
