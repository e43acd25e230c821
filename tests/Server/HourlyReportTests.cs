/*
 * Keeps a state.wait request open for each of two players while the clock jumps hour by hour,
 * until the newest log line reports both.
 */
namespace Hopreel.Tests.Server;

public sealed class HourlyReportTests : ServerTest
{
    [Fact]
    public async Task Operators_read_after_each_hour_how_many_played_and_what_took_longest()
    {
        Login first = await LogIn("kitchen"),
            second = await LogIn("attic");
        Task[] waiting = [.. new[] { first, second }.Select(player => Post("state.wait", """{"heard":0}""", player.Session))];
        // The server may notice the players one after the other.
        await WaitUntil(() =>
        {
            clock.Now += TimeSpan.FromHours(1);
            Post("state.load", login: first.Session).Wait();
            return log.Count > 0 && log[^1].Contains(": 2 at most. ");
        });
        Assert.Matches(@"^Players online from \d\d:\d\d to \d\d:\d\d: 2 at most\. Busy: \d+% of the time\. Slowest: .*hourly work [\d,]+ ms", log[^1]);
        // Neither the jumps of the clock nor the report may have answered the open requests, which
        // were started without being awaited.
        Assert.DoesNotContain(waiting, static one => one.IsCompleted);
    }
}
