using System.Net;
using System.Net.Sockets;
using System.Text;
using Hopreel.Game.Social.Players;
using SkiaSharp;

namespace Hopreel.Tests.Game.Social;

public sealed class PlayerPicturesTests : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly List<TcpClient> clients = [];
    readonly Host host = new();

    public PlayerPicturesTests()
    {
        listener.Start();
        PlayerPictures.EnsureCreated();
        ResourceManager.GetGeneralSettings().ownServerAddress = $"http://{listener.LocalEndpoint}/";
    }

    public void Dispose()
    {
        host.Dispose();
        listener.Dispose();
        foreach (var client in clients)
            client.Dispose();
    }

    [Theory]
    [InlineData("200 OK", 0, 8, true)]
    [InlineData("200 OK", 40, 8, false)] // the last bytes never arrive
    [InlineData("404 Not Found", 0, 8, false)]
    [InlineData("200 OK", 0, 513, false)] // too large: a file of 60 KB can take 256 MB once decoded
    public void A_players_picture_is_shown_or_a_built_in_face_if_it_cannot_be_loaded(string status, int missing, int side, bool comes)
    {
        Serve(status, missing, side);
        var icon = Show("ann", "1.png");
        host.Step();
        SpinWait.SpinUntil(() => clients.Count > 0, TimeSpan.FromMinutes(1));
        // Time for the response to arrive. A download that never ends is given up after 30 seconds, which the last step exceeds.
        for (int i = 0; i < (missing == 0 ? 6000 : 50) && icon.Picture == null; i++, Thread.Sleep(10))
            host.Step();
        host.Step(31);
        Assert.Equal(comes, icon.Picture!.Name == AddressOf("1.png"));

        // The same picture is used for a record of the player that lacks the address, and for another player with the address. It is downloaded only once.
        Assert.Equal(
            (icon.Picture, icon.Picture, 1),
            (PlayerPictures.Instance.GetPicture(new() { usertag = "ann" }), Show("bob", "1.png").Picture, clients.Count)
        );
    }

    [Fact]
    public void A_picture_that_loads_late_is_not_shown_for_another_player()
    {
        Serve("200 OK", 0, 8);
        var icon = Show("ann", "1.png");
        icon.Show(new() { usertag = "bob", fbavatarurl = AddressOf("2.png") });
        for (int i = 0; i < 6000 && clients.Count < 2 || icon.Picture == null; i++, Thread.Sleep(10))
            host.Step();
        Assert.Equal(AddressOf("2.png"), icon.Picture.Name);
    }

    [Fact]
    public void Pictures_are_loaded_only_from_the_game_server()
    {
        using var elsewhere = new TcpListener(IPAddress.Loopback, 0);
        elsewhere.Start();
        var icon = App.Root.Add(new PlayerIcon(100));
        foreach (string address in new[] { $"http://{elsewhere.LocalEndpoint}/me.png", "file:///etc/passwd", "me.png", "" })
        {
            icon.Show(new() { usertag = "ann", fbavatarurl = address });
            Assert.StartsWith("faces/player-", icon.Picture!.Name);
        }
        Assert.False(elsewhere.Pending());
    }

    string AddressOf(string file) => $"http://{listener.LocalEndpoint}/{file}";

    PlayerIcon Show(string tag, string file)
    {
        var icon = App.Root.Add(new PlayerIcon(100));
        icon.Show(new() { usertag = tag, fbavatarurl = AddressOf(file) });
        return icon;
    }

    void Serve(string status, int missing, int side) =>
        Task.Run(async () =>
        {
            using var bitmap = new SKBitmap(side, 8);
            var picture = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                // Kept in the list, because a client that is garbage collected closes its connection.
                clients.Add(client);
                var stream = client.GetStream();
                await stream.ReadAtLeastAsync(new byte[4096], 1);
                await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status}\r\nContent-Length: {picture.Length}\r\nConnection: close\r\n\r\n"));
                await stream.WriteAsync(picture.AsMemory(0, picture.Length - missing));
            }
        });
}
