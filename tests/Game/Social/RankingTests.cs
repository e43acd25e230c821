using Hopreel.Game.Net;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class RankingTests : OnlineGameTest
{
    [Fact]
    public void Each_tab_shows_its_list_and_the_player_finds_himself()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard");
        string me = AppUtils.GetUserTag();
        game.WaitFor(() => Shown<UIGlobalRankPlayerItem>().Contains(me));
        game.Choose("Clans").WaitFor(() => Shown<UIGlobalRankClanItem>().Contains("CLOVER"));
        Assert.Empty(Shown<UIGlobalRankPlayerItem>());
        game.Choose("Country").WaitFor(() => Shown<UIGlobalRankPlayerItem>().Contains(me));
        game.Choose("Friends").WaitFor(() => game.Find("icons/leaderboard") != null);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData(0, "icons/medal-1", "")]
    [InlineData(2, "icons/medal-3", "")]
    [InlineData(3, null, "4")]
    [InlineData(499, null, "500")]
    [InlineData(500, null, "500+")]
    [InlineData(-1, null, "-")]
    public void The_first_three_have_medals(int place, string? medal, string number)
    {
        using var host = new Host();
        var mark = App.Root.Add(new RankMark(80));
        mark.Show(place);
        Assert.Equal((medal, number), (mark.Picture?.Name, mark.GetAllBelow<Label>()[0].Text));
    }

    static List<string> Shown<TRow>() where TRow : RankRow => [.. App.Root.GetAllBelow<TRow>().Select(row => row.Name)];
}
