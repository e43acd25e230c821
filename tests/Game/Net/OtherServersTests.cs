using Hopreel.Game.Net;

namespace Hopreel.Tests.Game.Net;

public class OtherServersTests : OnlineGameTest
{
    /// <summary>Friends run game servers for each other, and whoever runs one hears all that is said there.</summary>
    [Fact]
    public void Whoever_runs_a_game_server_cannot_play_elsewhere_as_his_guests()
    {
        string data = Path.Combine(folder, "game"), home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        string player = Visit("home.example", home, []);
        List<string> heard = [];
        Assert.NotEqual(player, Visit("friend.example", friend.Address, heard));
        Assert.NotEmpty(heard);
        Assert.All(heard, login => Assert.NotEqual(player, LogInWith(login)));
        Assert.Equal(player, Visit("home.example", home, []));

        string Visit(string host, string server, List<string> logins)
        {
            address = $"http://{host}/";
            using var game = GameHost.StartOnMap(data, prepare: () => UseServer(new Road(new(server), logins))).WaitFor(() => GameServer.Instance!.IsOnline);
            address = home;
            return AppUtils.GetUserTag();
        }
    }

    /// <summary>Returns who that is.</summary>
    string LogInWith(string login) => (string)Post("link.login.v3", login).Result["data"]!["usertag"]!;

    /// <summary>Leads to a server that has another name, and hears what games log in with.</summary>
    sealed class Road(Uri server, List<string> logins) : DelegatingHandler(new SocketsHttpHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            request.RequestUri = new(server, request.RequestUri!.PathAndQuery);
            if (request.RequestUri.AbsolutePath.EndsWith("link.login.v3")) logins.Add(await request.Content!.ReadAsStringAsync(cancellation));
            return await base.SendAsync(request, cancellation);
        }
    }
}
