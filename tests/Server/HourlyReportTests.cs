using System.Text.RegularExpressions;

namespace Hopreel.Tests.Server;

public sealed class HourlyReportTests : ServerTest
{
    [Fact]
    public async Task Operators_read_once_an_hour_how_many_played_and_what_took_longest()
    {
        var player = await LogIn("kitchen");
        _ = StayOnline(player);
        _ = StayOnline(await LogIn("attic"));
        // The server may notice the players one after the other.
        await WaitUntil(() =>
        {
            clock.Now += TimeSpan.FromHours(1);
            // The first request of an hour waits for the simulated players, which takes longer than the request itself.
            _ = Post("state.load", login: player.Session);
            return log.Count > 0 && Regex.IsMatch(log[^1], @"last hour: 2 at most\. Requests: [\d,]+\. Slowest answer: \d+\.\d\d s \(hourly work\)$");
        });

        async Task StayOnline(Login login)
        {
            while (true)
                await Post("state.wait", """{"heard":0}""", login.Session);
        }
    }
}
