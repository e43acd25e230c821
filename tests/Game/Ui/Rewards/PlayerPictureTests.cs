/*
 * Loads player pictures over real HTTP from a small server inside the test, covering success, a
 * missing page, an answer that stalls and an icon that is reused. `Serve` answers in the
 * background while the test steps the host, and `Ask` starts the routine that requests a picture
 * from it. The loops sleep between steps because the network needs real time, whereas the host's
 * clock moves only when stepped.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Hopreel.Game.Ui.Rewards;
using SkiaSharp;

namespace Hopreel.Tests.Game.Ui.Rewards;

public sealed class PlayerPictureTests : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port, which `Ask` then reads from `LocalEndpoint`.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly List<TcpClient> clients = [];

    public PlayerPictureTests() => listener.Start();

    public void Dispose()
    {
        listener.Dispose();
        foreach (var client in clients) client.Dispose();
    }

    [Theory]
    [InlineData("200 OK", 0, true)]
    [InlineData("200 OK", 40, false)]     // the last bytes never come
    [InlineData("404 Not Found", 0, false)]
    public void A_picture_comes_or_the_icon_stays_and_nobody_waits_for_ever(string status, int missing, bool comes)
    {
        Serve(status, missing);
        using var host = new Host();
        var icon = App.Root.Add(new Image());
        var waiting = Ask(icon, "ann");
        // Time for the answer to come, but less than the game takes for a stall.
        for (int i = 0; i < (missing == 0 ? 1000 : 50) && !waiting.IsDone; i++, Thread.Sleep(10)) host.Step();
        Assert.Equal(missing == 0, waiting.IsDone);
        // Moves the game's clock past its limit for a stall without waiting in real time.
        host.Step(31);
        Assert.True(waiting.IsDone);
        Assert.Equal(comes, icon.Picture != null);

        if (!comes) return;
        var second = App.Root.Add(new Image());
        Ask(second, "ann");
        // The second icon has its picture without a single step, and one connection in total shows
        // that it was not requested again.
        Assert.Equal((icon.Picture, 1), (second.Picture, clients.Count));
    }

    [Fact]
    public void A_late_picture_does_not_land_on_the_row_of_another_player()
    {
        Serve("200 OK", 0);
        using var host = new Host();
        var icon = App.Root.Add(new Image());
        Routine[] waiting = [Ask(icon, "ann"), Ask(icon, "bob")];
        for (int i = 0; i < 500 && waiting.Any(one => !one.IsDone); i++, Thread.Sleep(10)) host.Step();
        // Both answers carry the same image, so only the picture's name tells whose it is.
        Assert.Equal("bob", icon.Picture?.Name);
    }

    Routine Ask(Image icon, string player) =>
        InvokeHelper.Instance.Run(UIAnimationAssistant.main.GetUserImage(player, icon, $"http://{listener.LocalEndpoint}/{player}.png"));

    void Serve(string status, int missing) => Task.Run(async () =>
    {
        using var bitmap = new SKBitmap(8, 8);
        var picture = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        while (true)
        {
            var client = await listener.AcceptTcpClientAsync();
            // Kept, or the connection would close by itself some day.
            clients.Add(client);
            var stream = client.GetStream();
            await stream.ReadAtLeastAsync(new byte[4096], 1);
            await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status}\r\nContent-Length: {picture.Length}\r\nConnection: close\r\n\r\n"));
            // The header announces the full length, so holding back `missing` bytes on an open
            // connection leaves the reader waiting for the rest.
            await stream.WriteAsync(picture.AsMemory(0, picture.Length - missing));
        }
    });
}
