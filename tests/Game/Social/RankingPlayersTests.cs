/*
 * Checks how RankingPlayers picks a random player: friends come up more often than others, and
 * players loaded online remain available after an offline restart.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class RankingPlayersTests : OnlineGameTest
{
    [Fact]
    public void Friends_are_picked_more_often_than_other_players()
    {
        using (var game = StartOnline(folder))
        {
            var request = GameServer.Instance.FollowSomeone("MAPLE", true);
            game.WaitFor(() => request.IsDone);
        }
        // Waits until the pick knows MAPLE as a friend, since counting earlier could use an older
        // list.
        using var again = StartOnline(folder).WaitFor(() => RankingPlayers.Instance.PickRandom() is { usertag: "MAPLE", friend: true });
        // The range is wide because the picks are random, but its upper end makes sure that others
        // still appear.
        Assert.InRange(Enumerable.Range(0, 100).Count(_ => RankingPlayers.Instance.PickRandom()!.usertag == "MAPLE"), 20, 60);
    }

    [Fact]
    public void Players_loaded_online_can_still_be_picked_offline()
    {
        using (var game = GameHost.StartOnMap(folder, prepare: () => UseServer()))
        {
            game.WaitFor(() => RankingPlayers.Instance.PickRandom() != null);
            Assert.Empty(game.Errors);
        }
        using (GameHost.StartOnMap(folder))
            Assert.True(RankingPlayers.Instance.PickRandom() is { usertag: not "", fbname: not "" });
    }
}
