using Hopreel.Game.Net;
using Hopreel.Phone;
using Hopreel.Tests.Game.Social;

namespace Hopreel.Tests.Game.Net;

public class OtherServersTests : OnlineGameTest
{
    /// <summary>Friends run game servers for each other, and whoever runs one hears all that is said there.</summary>
    [Fact]
    public void Whoever_runs_a_game_server_cannot_play_elsewhere_as_his_guests()
    {
        string data = Path.Combine(folder, "game"), home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        // With an earlier build, which had one token and one secret for all servers, he has signed the guest book, too.
        string player = Visit("home.example", home, [], play: static game =>
        {
            ProtectedStore.Set("game_token", LocalStorage.Instance.GetGameToken()!);
            foreach (string key in (string[])["game_tokenhome.example", "tokens", "computer"]) ProtectedStore.Delete(key);
            game.Step();
        });
        Assert.Equal(player, Visit("home.example", home, [], prepare: () => Device.SocialNetwork.LogIn(new("77", "of Maple", "Maple"))));
        List<string> heard = [];
        string guest = Visit("friend.example", friend.Address, heard);
        Assert.NotEqual(player, guest);
        Assert.NotEmpty(heard);
        Assert.All(heard, login => Assert.NotEqual(player, LogInWith(login)));
        Assert.Equal(player, Visit("home.example", home, [], play: static _ => Assert.NotNull(GameServer.Guest)));

        // Where he signs, too, he goes on with the game that he has there. His name stands in the book already.
        Assert.Equal(guest, Visit("friend.example", friend.Address, heard, play: game =>
        {
            GuestBookTests.Sign(game, "", "open sesame");
            game.WaitFor(() => GameServer.Instance!.KnowsAll && heard[^1].Contains("facebookid"));
        }));

        string Visit(string host, string server, List<string> logins, Action? prepare = null, Action<GameHost>? play = null)
        {
            address = $"http://{host}/";
            using var game = GameHost.StartOnMap(data, prepare: prepare + (() => UseServer(new Road(new(server), logins)))).WaitFor(() => GameServer.Instance!.IsOnline);
            play?.Invoke(game);
            address = home;
            return AppUtils.GetUserTag();
        }
    }

    /// <summary>Earlier builds told all game servers one secret, and kept the token of the last.</summary>
    [Fact]
    public void Who_played_at_home_and_at_a_friends_with_an_earlier_build_is_himself_at_both_whichever_comes_first()
    {
        string data = Path.Combine(folder, "game"), home = address, player, guest;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        using (StartOnline(data))
        {
            player = AppUtils.GetUserTag();
            address = friend.Address;
            guest = LogInWith($$"""{"devicesecret":"{{LocalStorage.Instance.GetComputerSecret()}}"}""");
            address = home;
            StorageController.Progress.GrantsElsewhere[guest] = 0;
            foreach (string key in (string[])["tokens", "foreign"]) ProtectedStore.Delete(key);
            StorageController.Instance!.SaveAll();
        }
        List<string> heard = [];
        foreach (var (host, server, expected) in ((string, string, string)[])[
            ("localhost", home, player), ("friend.example", friend.Address, guest), ("localhost", home, player), ("friend.example", friend.Address, guest)])
            Assert.Equal(expected, Visit(host, server, []));
        Visit("stranger.example", home, heard);
        address = friend.Address;
        Assert.All(heard, login => Assert.NotEqual(guest, LogInWith(login)));

        string Visit(string host, string server, List<string> logins)
        {
            address = $"http://{host}/";
            using var game = GameHost.StartOnMap(data, prepare: () => UseServer(new Road(new(server), logins))).WaitFor(() => GameServer.Instance!.IsOnline);
            return AppUtils.GetUserTag();
        }
    }

    [Fact]
    public void Who_has_played_long_at_a_friends_and_at_home_does_not_lose_either_game_unasked()
    {
        string first = Path.Combine(folder, "first"), home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        Play(first, home, spins: 100, level: 5);
        string second = LeftIn(first);
        Play(first, friend.Address, spins: 500, level: 10);
        Play(second, home, spins: 600, level: 12);
        address = home;
        using var game = StartToPlay(first);
        Assert.Equal(10, StorageController.Progress.HighestLevel);

        void Play(string data, string server, int spins, int level)
        {
            address = server;
            using var game = StartOnline(data);
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            for (int i = 0; i < spins; i++)
            {
                StorageController.Progress.Spin++;
                StorageController.Instance!.data.CountMoments();
            }
            StorageController.Progress.HighestLevel = level;
            GameHost.Game.AddRewardCoins(spins);
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            clock.Now += TimeSpan.FromHours(1);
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
