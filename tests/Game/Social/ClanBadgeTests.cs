using Hopreel.Game.Social.Clans;

namespace Hopreel.Tests.Game.Social;

public class ClanBadgeTests
{
    [Theory]
    [InlineData("", 0, 1, 1)]
    [InlineData("2_3_5", 2, 3, 5)]
    [InlineData("7_9_99", 1, 8, 24)]
    [InlineData("4", 1, 1, 1)]
    [InlineData("x__3", 1, 1, 3)]
    public void A_clan_badge_from_the_server_always_gives_a_picture(string badge, int camp, int ground, int emblem) =>
        Assert.Equal((camp, ground, emblem), ClanBadge.Read(badge));
}
