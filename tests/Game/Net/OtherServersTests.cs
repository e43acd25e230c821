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
        // At home, the player has signed the guest book, too.
        string player = Visit("home.example", home, [], prepare: () => GameServer.SignIn(new("77", "of Maple", "Maple")));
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
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate && recorded[^1].Contains("facebookid"));
        }

        string Visit(string host, string server, List<string> logins, Action? prepare = null, Action<GameHost>? play = null)
        {
            address = $"http://{host}/";
            using var game = GameHost
                .StartOnMap(data, prepare: (() => UseServer(new RedirectingConnection(new(server), logins))) + prepare)
                .WaitFor(() => GameServer.Instance.IsOnline);
            play?.Invoke(game);
            address = home;
            return AppUtils.GetUserTag();
        }
    }

    /// <summary>A player of several servers is known to the others only by these secrets, because the game remembers only the last server's tag.</summary>
    [Theory]
    [InlineData("localhost", "here")]
    [InlineData("friend.example", "9ac48db948c2e7e05dd1c47995518f69ca0dfaab25aca161528b018080c5ceb1")]
    public void After_an_update_each_server_gets_the_same_secret_as_before(string host, string secret)
    {
        using var game = GameHost.Start(folder);
        ProtectedStore.Set("computer", "here");
        ProtectedStore.Set("foreign", "there");
        ResourceManager.GetGeneralSettings().UseServer($"http://{host}/");
        Assert.Equal(secret, LocalStorage.Instance.GetComputerSecret());
    }

    /// <summary>
    /// At home, the game has used the name with which the player had signed in at a friend's server. In earlier builds, a game stayed open after its player had
    /// signed out.
    /// </summary>
    [Fact]
    public void After_an_update_a_player_who_has_signed_out_keeps_their_clan_and_friends_at_home()
    {
        string data = Path.Combine(folder, "game"),
            player;
        using (StartOnline(data))
        {
            ProtectedStore.Set("signedfriend.example", "77");
            player = LogInWith($$"""{"facebookid":"77","facebooktoken":"of Maple"{{LoginFields}}}""");
        }
        using var again = StartOnline(data);
        Assert.Equal(player, AppUtils.GetUserTag());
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
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            for (int i = 0; i < spins; i++)
            {
                StorageController.Progress.Spin++;
                StorageController.Instance.data.UpdateMoments();
            }
            StorageController.Progress.HighestLevel = level;
            GameHost.Game.AddRewardCoins(spins);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            clock.Now += TimeSpan.FromHours(1);
        }
    }

    /// <summary>After a power loss, this computer may still know the player's account, but not their save.</summary>
    [Fact]
    public void A_player_who_has_lost_their_first_save_is_asked_on_no_server_which_save_to_keep()
    {
        string data = Path.Combine(folder, "game"),
            home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        Play(friend.Address, 3000);
        foreach (string file in Directory.GetFiles(data, "data.json*"))
            File.Delete(file);
        foreach (string server in (string[])[home, friend.Address, home])
            Play(server, 10);

        void Play(string server, int coins)
        {
            address = server;
            using var game = GameHost
                .StartOnMap(data, prepare: () =>
                {
                    UseServer();
                    GameServer.SignIn(new("77", "of Maple", "Maple"));
                })
                .WaitFor(() => GameServer.Instance.IsOnline);
            GameHost.Game.AddRewardCoins(coins);
            game.Step(1);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate || game.IsOpen("SavesResolverWindow"));
            Assert.False(game.IsOpen("SavesResolverWindow"));
        }
    }

    /// <summary>The second server knows neither player. It may be a friend's, or the same one after it has lost its database.</summary>
    [Fact]
    public void Two_players_who_share_a_computer_take_their_own_games_to_another_server_and_back()
    {
        string home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        int maple = 6000,
            robin = 6000;
        foreach (string server in (string[])[home, friend.Address, home])
        {
            address = server;
            Play("Maple", ref maple, win: 3000);
            Play("Robin", ref robin, win: 4000);
        }

        void Play(string name, ref int coins, int win)
        {
            using var game = StartOnline(Path.Combine(folder, "game"));
            GuestBookTests.SwitchPlayer(game, name);
            int expected = coins;
            game.WaitFor(() => GameHost.Game.GetCoins() == expected);
            GameHost.Game.AddRewardCoins(win);
            coins += win;
            game.Step(1);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
    }

    /// <summary>Otherwise, nobody could sign the player out, and the game without a name on the same computer could not be opened.</summary>
    [Fact]
    public void A_player_who_starts_over_at_a_friends_server_is_still_signed_in_at_home()
    {
        string data = Path.Combine(folder, "game"),
            home = address;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        using (StartOnline(data))
            GameServer.SignIn(new("77", "of Maple", "Maple"));
        address = "http://friend.example/";
        using (var game = GameHost.StartOnMap(data, prepare: () => UseServer(new RedirectingConnection(new(friend.Address), []))))
        {
            UIMainController.Open<UIDataRemovePopup>();
            game.Step(1).Tap("Confirm").Type("confirm").Tap("DataRemovePopup.Remove");
            var before = game.App;
            game.WaitFor(() => game.App != before);
            Assert.Null(GameServer.SignedInUser);
        }
        address = home;
        using (StartOnline(data))
            Assert.Equal("Maple", GameServer.SignedInUser?.Name);
    }

    /// <summary>Maple has signed in on the computer, but plays on another one.</summary>
    [Fact]
    public void A_guest_of_a_friends_server_does_not_get_the_game_of_a_player_who_has_signed_in_at_home()
    {
        string data = Path.Combine(folder, "game"),
            home = address,
            maple;
        using var friend = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "friend.db"), log: log.Add, clock: clock);
        using (StartOnline(data))
        {
            GameServer.SignIn(new("77", "of Maple", "Maple"));
            maple = AppUtils.GetUserTag();
        }
        address = "http://friend.example/";
        using (var game = GameHost.StartOnMap(data, prepare: () => UseServer(new RedirectingConnection(new(friend.Address), []))))
            GuestBookTests.Sign(game, "Robin", "open sesame", keepsOpenGame: false);
        address = home;
        using (StartOnline(data))
            Assert.NotEqual(maple, AppUtils.GetUserTag());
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
