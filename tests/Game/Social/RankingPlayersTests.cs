using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class RankingPlayersTests : OnlineGameTest
{
    int PicturesCount => Directory.Exists(Path.Combine(folder, "Images")) ? Directory.GetFiles(Path.Combine(folder, "Images"), "*.png").Length : 0;

    [Fact]
    public void Whom_one_has_met_online_is_there_offline_too()
    {
        using (var game = GameHost.StartOnMap(folder, prepare: () => UseServer()))
        {
            game.WaitFor(() => PicturesCount == 29);
            Assert.NotNull(RankingPlayers.Instance!.Meet());
            Assert.Empty(game.Errors);
        }
        using (GameHost.StartOnMap(folder)) Assert.NotNull(RankingPlayers.Instance!.Meet());
        foreach (string picture in Directory.GetFiles(Path.Combine(folder, "Images"))) File.WriteAllText(picture, "no picture");
        using (GameHost.StartOnMap(folder)) Assert.Null(RankingPlayers.Instance!.Meet());
    }
}
