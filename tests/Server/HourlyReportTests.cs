namespace Hopreel.Tests.Server;

public sealed class HourlyReportTests : ServerTest
{
    [Fact]
    public async Task Operators_read_once_an_hour_how_many_played_and_what_took_longest()
    {
        _ = StayOnline(await LogIn("kitchen"));
        _ = StayOnline(await LogIn("attic"));
        // The server may notice the players one after the other.
        await WaitUntil(() =>
        {
            clock.Now += TimeSpan.FromHours(1);
            return log.Count > 0 && log[^1].Contains("last hour: 2 ");
        });
        Assert.Matches(@"Requests: [\d,]+\. Slowest answer: \d+\.\d\d s \([a-z.0-9]+\)$", log[^1]);

        async Task StayOnline(Login player)
        {
            while (true)
                await Post("state.wait", """{"heard":0}""", player.Session);
        }
    }
}
