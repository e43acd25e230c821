using System.Net;
using System.Net.Sockets;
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

    [Fact]
    public void Who_shows_a_picture_that_never_comes_hides_nobody_else()
    {
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        for (int i = 0; i < 3; i++) Introduce($"phone {i}", $"http://{silent.LocalEndpoint}/me.png");
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer());
        game.WaitFor(() => PicturesCount >= 26);
    }

    void Introduce(string device, string picture) =>
        Post("facebook.myinfo", $$"""{"first_name":"Eve","url_picture":"{{picture}}"}""", LogIn(device).Result.Session).Wait();
}
