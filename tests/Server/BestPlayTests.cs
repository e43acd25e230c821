/*
 * Checks which part of the points claimed in a saved state the server counts in its rankings. Each
 * test logs in, moves the shared clock by hand and posts states through Save, then reads back the
 * ranking with Score or the profile with Total. Steady play must count in full, while sudden
 * claims may reach the profile but barely the rankings. Saves of one player form a chain, because
 * each sends the date that the previous one returned.
 */
namespace Hopreel.Tests.Server;

public class BestPlayTests : ServerTest
{
    const int MonthOfAll = 0, OfAllTimes = 7, Brought = 5000;

    /// <summary>
    /// Holds the date from the last save under the player's tag. A player without an entry sends 0
    /// as the previous date.
    /// </summary>
    readonly Dictionary<string, string> saved = [];

    /// <summary>Months of savings go at the highest stake in an evening, and the next day what others have sent; then he plays a week without a line.</summary>
    [Fact]
    public async Task Whoever_really_plays_is_never_held_back()
    {
        var player = await LogIn("phone", $""","points":{Brought}""");
        int points = Brought;
        // This save repeats the points given at login, so the 5000 brought along become the
        // baseline that Check subtracts.
        await Save(player, points);
        // A newcomer who spins without a break.
        for (int spin = 0; spin < 150; spin++, clock.Now += TimeSpan.FromSeconds(4)) await Check(points += 2);
        clock.Now += TimeSpan.FromDays(1);
        for (int spin = 0; spin < 40; spin++, clock.Now += TimeSpan.FromSeconds(4)) await Check(points += 200);
        clock.Now += TimeSpan.FromHours(20);
        // Runs 30 times, once per 50 spins, so 3000 points arrive over two hours in steps of 100.
        for (int spin = 0; spin < 1500; spin += 50, clock.Now += TimeSpan.FromMinutes(4)) await Check(points += 100);
        clock.Now += TimeSpan.FromDays(7);
        await Check(points += 40_000);

        async Task Check(int points)
        {
            await Save(player, points);
            Assert.Equal((points - Brought, points - Brought), (await Score(player, OfAllTimes), await Score(player, MonthOfAll)));
        }
    }

    [Fact]
    public async Task Whoever_only_says_so_leaps_past_nobody_and_what_is_true_counts_later()
    {
        var liar = await LogIn("phone");
        // He begins where he says, but only his profile has it.
        await Save(liar, 30_000);
        Assert.Equal(30_000, await Total(liar));
        for (int i = 0; i < 20; i++) await Save(liar, 100_000);
        // The clock stood still during the 20 saves, so repeating a claim must not add up to a
        // higher rank.
        foreach (int kind in (int[])[MonthOfAll, OfAllTimes]) Assert.InRange(await Score(liar, kind), 0, 20_000);
        Assert.Equal(100_000, (int)(await Post("state.load", login: liar.Session))["data"]!["state"]!["slotsDataLT"]!["levelPoints"]!);

        // A clock that was wrong for a while changes little.
        clock.Now += TimeSpan.FromDays(300);
        await Save(liar, 100_000);
        clock.Now -= TimeSpan.FromDays(298);
        // The clock is now two days past its start, and the total must have survived the jump
        // back.
        Assert.Equal(100_000, await Total(liar));
        await Save(liar, 105_000);
        Assert.Equal(105_000, await Total(liar));
    }

    [Fact]
    public async Task What_was_collected_elsewhere_wins_no_tournament()
    {
        clock.Now = new(2030, 5, 6, 9, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        await Post("social.remotetrigger", """{"triggertype":1}""", player.Session);
        await Save(player, 0, cups: 1_000_000);
        Assert.InRange(await Score(player, kind: 12), 0, 10_000);
    }

    async Task Save(Login player, int points, int cups = 0)
    {
        var answer = await Post("state.save", $$$"""
            {"state":{"slotsDataLT":{"levelPoints":{{{points}}} },"tournamentData":{"star":{"collected":{{{cups}}} } } },"previous":{{{saved.GetValueOrDefault(player.Tag, "0")}}} }
            """, player.Session);
        saved[player.Tag] = (string)answer["data"]!["date"]!;
    }

    async Task<int> Total(Login player) =>
        (int)(await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session))["data"]!["totalscore"]!;

    async Task<int> Score(Login player, int kind)
    {
        var answer = await Post("social.personalrank", $$"""{"listtype":{{kind}}}""", player.Session);
        // Single also fails the test if the player is missing from the list or appears in it
        // twice.
        return (int)answer["data"]!["arrfriendinfo"]!.AsArray().Single(row => (string)row!["usertag"]! == player.Tag)!["totalscore"]!;
    }
}
