using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class RankingPlayersTests : OnlineGameTest
{
    [Fact]
    public void Whom_one_has_met_online_is_there_offline_too()
    {
        using (var game = GameHost.StartOnMap(folder, prepare: () => UseServer()))
        {
            game.WaitFor(() => RankingPlayers.Instance!.Meet() != null);
            Assert.Empty(game.Errors);
        }
        using (GameHost.StartOnMap(folder)) Assert.True(RankingPlayers.Instance!.Meet() is { usertag: not "", fbname: not "" });
    }
}
