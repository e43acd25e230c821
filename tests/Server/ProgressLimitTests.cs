namespace Hopreel.Tests.Server;

public class ProgressLimitTests : ServerTest
{
    const int MonthRanking = 0,
        AllTimeRanking = 7,
        EarnedElsewhere = 5000;

    readonly Dictionary<string, string> saveDates = [];

    /// <summary>
    /// A player spends the savings of months at the highest stake in one evening, and the next day all carrots that others have sent. Then they play offline
    /// for a week.
    /// </summary>
    [Fact]
    public async Task Points_that_a_real_player_can_earn_count_in_rankings_at_once()
    {
        var player = await LogIn("phone", $""","points":{EarnedElsewhere}""");
        int points = EarnedElsewhere;
        await Save(player, points);
        // First, the player spins without a break, as new players do.
        for (int spin = 0; spin < 150; spin++, clock.Now += TimeSpan.FromSeconds(4))
            await SaveAndCheck(points += 2);
        clock.Now += TimeSpan.FromDays(1);
        for (int spin = 0; spin < 40; spin++, clock.Now += TimeSpan.FromSeconds(4))
            await SaveAndCheck(points += 200);
        clock.Now += TimeSpan.FromHours(20);
        for (int spin = 0; spin < 1500; spin += 50, clock.Now += TimeSpan.FromMinutes(4))
            await SaveAndCheck(points += 100);
        clock.Now += TimeSpan.FromDays(7);
        await SaveAndCheck(points += 40_000);

        async Task SaveAndCheck(int points)
        {
            await Save(player, points);
            Assert.Equal(
                (points - EarnedElsewhere, points - EarnedElsewhere),
                (await RankingPoints(player, AllTimeRanking), await RankingPoints(player, MonthRanking))
            );
        }
    }

    /// <summary>Each login reports the points in the game on the computer, which is the friend's here.</summary>
    [Fact]
    public async Task All_points_count_in_a_game_that_was_begun_on_a_friends_computer()
    {
        var friend = await LogIn("phone", ""","facebooktoken":"of Ann","facebookid":"77" """);
        string computer = $""","usertag":"{friend.Tag}","token":"{friend.Token}","points":{EarnedElsewhere}""";
        var player = await LogIn("phone", computer + ""","facebooktoken":"of Annie","facebookid":"78" """);
        await Save(player, 150);
        Assert.Equal(150, await RankingPoints(player, AllTimeRanking));
    }

    [Fact]
    public async Task Points_that_no_player_can_earn_so_fast_count_in_rankings_only_over_time()
    {
        var liar = await LogIn("phone");
        // The first save sets the starting value. The profile shows it, but it counts in no ranking.
        await Save(liar, 30_000);
        Assert.Equal(30_000, await ProfilePoints(liar));
        for (int i = 0; i < 20; i++)
            await Save(liar, 100_000);
        foreach (int kind in (int[])[MonthRanking, AllTimeRanking])
            Assert.InRange(await RankingPoints(liar, kind), 0, 20_000);
        Assert.Equal(100_000, (int)(await Post("state.load", login: liar.Session))["data"]!["state"]!["slotsDataLT"]!["levelPoints"]!);

        // The player's points still count after the server's clock was far ahead for a while.
        clock.Now += TimeSpan.FromDays(300);
        await Save(liar, 100_000);
        clock.Now -= TimeSpan.FromDays(298);
        Assert.Equal(100_000, await ProfilePoints(liar));
        await Save(liar, 105_000);
        Assert.Equal(105_000, await ProfilePoints(liar));
    }

    [Fact]
    public async Task Stars_collected_on_another_server_do_not_count_in_a_tournament()
    {
        clock.Now = new(2030, 5, 6, 9, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        await Post("social.remotetrigger", """{"triggertype":1}""", player.Session);
        await Save(player, 0, cups: 1_000_000);
        Assert.InRange(await RankingPoints(player, kind: 12), 0, 10_000);
    }

    async Task Save(Login player, int points, int cups = 0)
    {
        string previous = saveDates.GetValueOrDefault(player.Tag, "0");
        var answer = await Post(
            "state.save",
            $$$"""
            {"state":{"slotsDataLT":{"levelPoints":{{{points}}} },"tournamentData":{"star":{"collected":{{{cups}}} } } },"previous":{{{previous}}} }
            """,
            player.Session
        );
        saveDates[player.Tag] = (string)answer["data"]!["date"]!;
    }

    async Task<int> ProfilePoints(Login player) =>
        (int)(await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session))["data"]!["totalscore"]!;

    async Task<int> RankingPoints(Login player, int kind)
    {
        var answer = await Post("social.personalrank", $$"""{"listtype":{{kind}}}""", player.Session);
        return (int)answer["data"]!["arrfriendinfo"]!.AsArray().Single(row => (string)row!["usertag"]! == player.Tag)!["totalscore"]!;
    }
}
