using Hopreel.Game.Net;
using Hopreel.Phone;
using Hopreel.Tests.Game.Social;

namespace Hopreel.Tests.Game.Net;

public class OtherServersTests : OnlineGameTest
{
    /// <summary>Players run game servers for their friends, and the owner of a server can read every login that it receives.</summary>
    [Fact]
    public void The_owner_of_a_game_server_cannot_use_its_players_logins_on_another_server()
    {
        string data = Path.Combine(folder, "game"),
            home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        // The data folder is made as an earlier build left it, with one token and one secret for all servers. The player has signed the guest book, too.
        string player = Visit("home.example", home, [], play: static game =>
        {
            ProtectedStore.Set("game_token", LocalStorage.Instance.GetGameToken()!);
            foreach (string key in (string[])["game_tokenhome.example", "tokens", "computer"])
                ProtectedStore.Delete(key);
            game.Step();
        });
        Assert.Equal(player, Visit("home.example", home, [], prepare: () => Device.SocialNetwork.LogIn(new("77", "of Maple", "Maple"))));
        List<string> recorded = [];
        string guest = Visit("friend.example", friend.Address, recorded);
        Assert.NotEqual(player, guest);
        Assert.NotEmpty(recorded);
        Assert.All(recorded, login => Assert.NotEqual(player, LogInWith(login)));
        Assert.Equal(player, Visit("home.example", home, [], play: static _ => Assert.NotNull(GameServer.SignedInUser)));

        // Signing the guest book at the friend's server, too, continues the save that the player has there. The name is filled in already.
        Assert.Equal(guest, Visit("friend.example", friend.Address, recorded, play: SignGuestBook));

        void SignGuestBook(GameHost game)
        {
            GuestBookTests.Sign(game, "", "open sesame");
            game.WaitFor(() => GameServer.Instance!.IsServerUpToDate && recorded[^1].Contains("facebookid"));
        }

        string Visit(string host, string server, List<string> logins, Action? prepare = null, Action<GameHost>? play = null)
        {
            address = $"http://{host}/";
            using var game = GameHost
                .StartOnMap(data, prepare: prepare + (() => UseServer(new RedirectingConnection(new(server), logins))))
                .WaitFor(() => GameServer.Instance!.IsOnline);
            play?.Invoke(game);
            address = home;
            return AppUtils.GetUserTag();
        }
    }

    /// <summary>Earlier builds sent the same secret to all game servers and kept only the token of the last one.</summary>
    [Fact]
    public void A_player_of_two_servers_keeps_both_accounts_after_updating_from_an_earlier_build()
    {
        string data = Path.Combine(folder, "game"),
            home = address,
            player,
            guest;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        using (StartOnline(data))
        {
            player = AppUtils.GetUserTag();
            address = friend.Address;
            guest = LogInWith($$"""{"devicesecret":"{{LocalStorage.Instance.GetComputerSecret()}}"}""");
            address = home;
            StorageController.Progress.GrantsElsewhere[guest] = 0;
            foreach (string key in (string[])["tokens", "foreign"])
                ProtectedStore.Delete(key);
            StorageController.Instance!.SaveAll();
        }
        List<string> recorded = [];
        for (int visit = 0; visit < 2; visit++)
        {
            Assert.Equal(player, Visit("localhost", home, []));
            Assert.Equal(guest, Visit("friend.example", friend.Address, []));
        }
        Visit("stranger.example", home, recorded);
        address = friend.Address;
        Assert.All(recorded, login => Assert.NotEqual(guest, LogInWith(login)));

        string Visit(string host, string server, List<string> logins)
        {
            address = $"http://{host}/";
            using var game = GameHost
                .StartOnMap(data, prepare: () => UseServer(new RedirectingConnection(new(server), logins)))
                .WaitFor(() => GameServer.Instance!.IsOnline);
            return AppUtils.GetUserTag();
        }
    }

    [Fact]
    public void Long_play_on_two_servers_loses_neither_save_without_a_question()
    {
        string first = Path.Combine(folder, "first"),
            home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        Play(first, home, spins: 100, level: 5);
        string second = CopyAfterKill(first);
        Play(first, friend.Address, spins: 500, level: 10);
        Play(second, home, spins: 600, level: 12);
        address = home;
        using var game = StartToPlay(first);
        Assert.Equal(10, StorageController.Progress.HighestLevel);

        void Play(string data, string server, int spins, int level)
        {
            address = server;
            using var game = StartOnline(data);
            game.WaitFor(() => GameServer.Instance!.IsServerUpToDate);
            for (int i = 0; i < spins; i++)
            {
                StorageController.Progress.Spin++;
                StorageController.Instance!.data.UpdateMoments();
            }
            StorageController.Progress.HighestLevel = level;
            GameHost.Game.AddRewardCoins(spins);
            game.WaitFor(() => GameServer.Instance!.IsServerUpToDate);
            clock.Now += TimeSpan.FromHours(1);
        }
    }

    /// <summary>Returns the tag of the player whom the server recognises by these login fields.</summary>
    string LogInWith(string login) => (string)Post("link.login.v3", login).Result["data"]!["usertag"]!;

    /// <summary>Sends requests to this server whatever host they name, and records the bodies of logins.</summary>
    sealed class RedirectingConnection(Uri server, List<string> logins) : DelegatingHandler(new SocketsHttpHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            request.RequestUri = new(server, request.RequestUri!.PathAndQuery);
            if (request.RequestUri.AbsolutePath.EndsWith("link.login.v3"))
                logins.Add(await request.Content!.ReadAsStringAsync(cancellation));
            return await base.SendAsync(request, cancellation);
        }
    }
}
