/*
 * Runs the game against a real server and checks that saves, logins, gifts and data removal
 * survive errors, restarts and a second computer. A test usually starts the game with UseServer,
 * waits until the server has the first save of 1000 coins, causes trouble and then compares
 * GetCoins with CoinsOnServer. Connections placed between the two hold back, cut or change single
 * requests, so that a test decides which event comes first. Time is the game's own and moves only
 * with steps and waits. The address field decides which server the next UseServer connects to.
 */
using System.Net;
using System.Net.Sockets;
using System.Text.Json.Nodes;
using Hopreel.Common.Core.Content;
using Hopreel.Game.Net;

namespace Hopreel.Tests.Game.Net;

public sealed class GameServerTests : OnlineGameTest
{
    string Data => Path.Combine(folder, "player");

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Despite_network_errors_the_game_keeps_running_and_the_newest_save_reaches_the_server(int seed)
    {
        // The seed changes which requests meet an error, so the two cases go through different
        // sequences of trouble.
        var connection = new FaultyConnection(seed);
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        int coins = GameHost.Game.GetCoins();
        for (int i = 1; i <= 400; i++)
        {
            GameHost.Game.AddRewardCoins(i % 3 == 0 ? -7 : 5);
            coins += i % 3 == 0 ? -7 : 5;
            // Most rounds last a second, but every twentieth lasts 100, long enough for pauses
            // between attempts to run out.
            game.App.Step(i % 20 == 0 ? 100 : 1);
            if (i % 100 == 0)
            {
                Restart();
                UseServer();
            }
            // The local coins must be right after each round: no late or wrong answer may replace
            // them.
            Assert.Equal(coins, GameHost.Game.GetCoins());
        }
        // Guards against a test that passes only because the game hardly used the connection.
        Assert.True(connection.Calls > 20);

        connection.IsWell = true;
        // One more coin makes a save that the server cannot have yet, so the loop below really
        // waits for a new upload.
        GameHost.Game.AddRewardCoins(1);
        for (int second = 0; CoinsOnServer() != coins + 1; second++)
        {
            Assert.True(second < 2000, "the newest save never reached the server");
            game.App.Step(1);
        }
        Assert.Equal(coins + 1, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_deleted_or_damaged_save_is_restored_from_the_server_before_the_map_opens(bool isDamaged)
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
        {
            GameHost.Game.AddRewardCoins(4321);
            // A new player has 1000 coins, and 4321 more make 5321.
            game.WaitFor(() => CoinsOnServer() == 5321);
        }
        // Removes the preferences and every file whose name begins with data.json, so nothing
        // local is left to restore from.
        foreach (string file in Directory.GetFiles(Data, "data.json*").Concat(Directory.GetFiles(Data, "pref*")))
            File.Delete(file);
        if (isDamaged)
            File.WriteAllText(Path.Combine(Data, "data.json"), "?");
        using (var game = StartToPlay(Data))
        {
            // Loss.Nothing means that the game must not report a loss, because the server had
            // everything.
            Assert.Equal((5321, Loss.Nothing), (GameHost.Game.GetCoins(), LocalStorage.Instance.Loss));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void Two_computers_used_in_turn_share_one_save()
    {
        using (var game = StartOnline(Data))
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The copy holds the same player, and so acts as the second computer.
        string other = CopyAfterKill(Data);
        int coins = 1000;
        for (int visit = 0; visit < 6; visit++)
        {
            // Even visits use the first computer, odd ones the other. The coins go from 1000 to
            // 6000, 4000, 4000, 9000, 7000 and 7000, and each visit must begin with what the other
            // computer left.
            using var game = StartToPlay(visit % 2 == 0 ? Data : other);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            Assert.Equal(coins, GameHost.Game.GetCoins());
            // In turn the player wins coins, spends some, and does nothing.
            if (visit % 3 == 0)
                GameHost.Game.AddRewardCoins(5000);
            if (visit % 3 == 1)
                GameHost.Game.TrySpendCoins(2000);
            coins = GameHost.Game.GetCoins();
            // The server was up to date just before. Without this step, the wait could end before
            // the game has noticed the change.
            game.Step();
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
    }

    [Theory]
    [InlineData("SavesResolver.Here", 1001)]
    [InlineData("SavesResolver.There", 9000)]
    public void After_playing_on_two_computers_the_player_chooses_which_save_to_keep(string chosen, int coins)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        UploadFromOtherComputer(coins: 9000);
        // Now both saves have changed since they were last equal, so neither simply continues the
        // other and the player must be asked.
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        // Escape must not close the question, as the tap that follows needs it.
        game.Step(1).Press(Key.Escape).Step(1);

        game.Tap($"{chosen}.Choose").Step(1);
        game.Tap("Button.Yes");
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.Equal((coins, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
        // Shows that normal uploads go on after the choice, whichever save was kept.
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == coins + 1);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void Choosing_the_local_save_survives_a_restart_even_if_the_server_was_not_told(bool isSlow, bool isKilled)
    {
        string data = Data;
        // There are three ways for the news of the choice to get stuck: the connection is cut, the
        // answer is held back, or it is held back and the game is killed as well.
        var (connection, release) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection)))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            UploadFromOtherComputer(coins: 9000, levels: 4);
            GameHost.Game.AddRewardCoins(500);
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            connection.Holds = ("state.load", release.Task);
            connection.IsCut = !isSlow;
            game.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
            // Waits for whichever trouble this case has: the held request, or the game noticing
            // that it is offline.
            game.WaitFor(() => connection.IsHolding || !GameServer.Instance.IsOnline).Step();
            if (isKilled)
                data = CopyAfterKill(data);
        }
        // Released only after the first game has ended, so that game can no longer act on the
        // answer.
        release.SetResult();
        using var again = StartToPlay(data);
        again.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The local save has 1000 + 500 coins. With 9000, the choice would have been forgotten.
        Assert.Equal((1500, 1500), (GameHost.Game.GetCoins(), CoinsOnServer()));
    }

    // The other computer's save has 9000 coins when the question opens, and coinsAtAnswer when the player answers.
    [Theory]
    [InlineData("SavesResolver.There", 12_000, false, 12_000)]
    [InlineData("SavesResolver.There", 2000, true, 2000)]
    [InlineData("SavesResolver.Here", 9900, false, 1001)]
    [InlineData("SavesResolver.Here", 12_000, true, 1001)]
    public void The_save_question_is_repeated_if_changes_on_the_server_could_change_the_answer(string chosen, int coinsAtAnswer, bool isAskedAgain, int coins)
    {
        // The question comes again if the chosen save has shrunk, from 9000 to 2000, or if the
        // rejected one has grown much, from 9000 to 12,000. A gain in the chosen save, or a small
        // one in the rejected save, from 9000 to 9900, does not repeat it.
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        UploadFromOtherComputer(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        UploadFromOtherComputer(coinsAtAnswer);
        Choose();
        if (isAskedAgain)
        {
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            // The second card shows the server's save and must have the new number, not the 9000
            // of the first question.
            Assert.Equal(coinsAtAnswer, App.Root.GetAllInChildren<SaveCard>()[1].Coins);
            Assert.Contains(
                Language.Get("SavesResolver.PlayedOn"),
                game.Window("SavesResolverWindow")!.GetAllInChildren<Label>().Select(static label => label.Text)
            );
            Choose();
        }
        // Waits for the coins too, because the server may count as up to date before the chosen
        // save is in use.
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate && GameHost.Game.GetCoins() == coins);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == coins + 1);
        Assert.False(game.IsOpen("SavesResolverWindow"));
        Assert.Empty(game.Errors);

        void Choose() => game.Step(1).Tap($"{chosen}.Choose").Step(1).Tap("Button.Yes");
    }

    [Fact]
    public void Coins_won_after_giving_up_the_wait_for_the_chosen_save_are_not_lost_without_another_question()
    {
        var (connection, answer) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        connection.Holds = ("state.load", answer.Task);
        game.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");
        // The request for the chosen save is held, and 30 seconds pass until the player is offered
        // to go on without it.
        game.WaitFor(() => connection.IsHolding).App.Step(30);
        game.Step(1).Tap("WaitBackground.GoOn").Step(1);
        GameHost.Game.AddRewardCoins(500);
        answer.SetResult();
        // Waits for either outcome: another question, which is right, or the 9000 coins silently
        // replacing the player's own.
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 9000);
        // 1000 + 1 + 500: what was won after giving up the wait is still there.
        Assert.Equal(1501, GameHost.Game.GetCoins());
    }

    [Fact]
    public void Player_data_is_removed_locally_only_if_the_server_has_removed_it_too()
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        // Taken before the removal, so that the server can be asked about the old player
        // afterwards.
        string player = LoginFields;
        game.WaitFor(() => CoinsOnServer() == 1000);
        string right = address;
        // Nothing is expected to listen at this address, so the removal cannot reach the server.
        address = "http://localhost:1/";
        UseServer();
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove");
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.True(File.Exists(Path.Combine(Data, "data.json")));

        address = right;
        UseServer();
        game.Step(1).Tap("Accept");
        // Steps the app directly until it names its successor, which is the sign that a new game
        // is to begin.
        while (game.App.Next == null)
            game.App.Step();
        Assert.Equal(0, CoinsOnServer(player));
        // Closes the game before looking at the files, because closing must not write the removed
        // save again.
        game.Dispose();
        Assert.Empty(Directory.GetFiles(Data, "data.json*"));
        Assert.Empty(Directory.GetFiles(Data, "playerInfo.json*"));
        Assert.Empty(Directory.GetFiles(Path.Combine(Data, "events")));
    }

    [Fact]
    public void A_new_game_begins_after_data_removal_even_if_the_window_was_closed_meanwhile()
    {
        var connection = new SlowRemovalConnection();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        string player = LoginFields;
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIDataRemovePopup>();
        // Escape closes the window while the request is still held back, so the answer finds no
        // window.
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove").Press(Key.Escape).Step(1);
        connection.MayRemove.SetResult();
        var before = game.App;
        // A different App object means that the game has started anew.
        game.WaitFor(() => game.App != before);
        Assert.Equal(0, CoinsOnServer(player));
    }

    /// <summary>The server's answer is late. A login before it arrives would create the player again, with the save and the events of the old one.</summary>
    [Fact]
    public void Nothing_of_a_player_comes_back_to_a_server_that_has_just_removed_their_data()
    {
        var (connection, answer) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => CoinsOnServer() == 1000);
        connection.Holds = ("data.remove", answer.Task);
        UIMainController.Open<UIDataRemovePopup>();
        // For 20 seconds the removal remains unanswered, time enough for a login or an upload that
        // would bring the player back.
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove").Step(20);
        Assert.Equal(0L, RunSql("SELECT count(*) FROM player WHERE came > 0"));
        answer.SetResult();
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_player_who_closes_the_window_before_data_removal_fails_is_not_asked_to_try_again(bool opensAgain)
    {
        address = "http://localhost:1/";
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        UIMainController.Open<UIDataRemovePopup>();
        // The window closes before the failure arrives.
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove").Press(Key.Escape).Step(1);
        // A window opened in the meantime did not send the request, so it must not offer to repeat
        // it either.
        if (opensAgain)
            UIMainController.Open<UIDataRemovePopup>();
        game.Step(10);
        Assert.True(game.IsOpen("LostConnection"));
        Assert.Null(game.Find("LostConnectionPopup.TryAgain"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_gift_from_a_friend_is_announced_within_a_minute_even_after_a_server_restart(bool startsAnew)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        // A restart takes away whatever the server kept only in memory, and the gift must be
        // announced all the same.
        if (startsAnew)
        {
            Restart();
            UseServer();
        }
        double begin = App.Clock.RealNow;
        SendGift();
        game.WaitFor(() => GameServer.Instance.Messages.Count == 1);
        Assert.InRange(App.Clock.RealNow - begin, 0, 60);
    }

    [Fact]
    public void Player_data_is_not_removed_while_the_server_is_still_starting()
    {
        // Declared before the game, so it is disposed after it.
        using var start = new ManualResetEventSlim();
        using var game = GameHost.StartOnMap(Data, prepare: () => GameServer.StartOwnServer = StartSlowly);
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove");
        // The server has no address yet. The removal must fail and leave the save alone, not
        // delete it locally alone.
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.True(File.Exists(Path.Combine(Data, "data.json")));
        start.Set();
        game.WaitFor(() => GameServer.Instance.IsOnline);
        game.Step(1).Tap("Accept");
        game.WaitFor(() => !File.Exists(Path.Combine(Data, "data.json")));

        // Blocks its caller until the test sets the event. The test keeps stepping meanwhile, so
        // the game must call this outside the test's thread.
        string StartSlowly()
        {
            start.Wait();
            return address;
        }
    }

    [Fact]
    public void If_the_built_in_server_fails_to_start_the_map_opens_anyway_and_the_start_is_retried()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
            game.WaitFor(() => CoinsOnServer() == 1000);
        // Without a local save the game would like to wait for the server's copy, which makes a
        // failing server start matter for opening the map.
        foreach (string file in Directory.GetFiles(Data, "data.json*"))
            File.Delete(file);
        int attempts = 0;
        // The first attempt throws, and the second gives the address of the running server.
        using var again = GameHost.StartOnMap(Data, prepare: () =>
            GameServer.StartOwnServer = () => ++attempts == 1 ? throw new IOException("no room") : address
        );
        // Short frames of a millisecond make the measured time precise enough for the limit below.
        again.WaitFor(() => GameServer.Instance.IsPlayerOnMap, frame: .001f);
        Assert.InRange(App.Clock.RealNow, 0, 2.9);
        again.WaitFor(() => GameServer.Instance.IsOnline);
        Assert.Equal(2, attempts);
    }

    [Fact]
    public void A_new_player_over_the_servers_limit_plays_offline_until_the_server_accepts_them()
    {
        // A server with a database of its own. It takes loopback for a proxy, so the address in
        // the request's header counts as the player's.
        using var server = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "crowded.db"), log: log.Add, clock: clock, proxy: IPAddress.Loopback);
        address = server.Address;
        var connection = new ProxiedConnection { Address = "203.0.113.7" };
        UseUpNewPlayers(connection.Address);
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        // Several attempts must have been refused before the next line can say that no message
        // appears.
        game.WaitFor(() => connection.Logins > 3);
        Assert.Equal((false, false), (GameServer.Instance.IsOnline, game.IsOpen("LostConnection")));
        game.Choose("Booth").Press(Key.Escape).Step(1);
        // The limit is per address and hour, so a new address works like an hour's wait.
        connection.Address = "203.0.113.8";
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("0", false, false)]
    [InlineData("110", false, false)]
    [InlineData("105", true, true)]
    [InlineData("100", true, true)]
    [InlineData("95", true, false)]
    public void An_old_build_is_offered_an_update_and_a_build_that_is_too_old_must_update(string build, bool isTold, bool maySkip)
    {
        var connection = new NewerBuildConnection();
        // The server names 110 as the newest build and 100 as the oldest allowed. So 105 and 100
        // may skip the update, 95 may not, and 110 hears nothing. Build 0 hears nothing either,
        // although it is below both.
        using var game = GameHost.StartOnMap(prepare: () =>
        {
            UseServer(connection);
            WebPages.SetAll();
            ResourceManager.GetGeneralSettings().androidVersionCode = build;
        });
        // If no window is expected, two answers show that the game has received the news and kept
        // quiet.
        game.WaitFor(() => isTold ? game.IsOpen("UpdatePopup") : connection.Answers > 1);
        Assert.Equal(isTold, game.IsOpen("UpdatePopup"));
        game.Step(2).Press(Key.Escape).Step(2);
        // Opens the window after all others, as in a game that has run for days. The reset closes the open windows, which also happens when a save arrives
        // from another computer.
        if (isTold && !maySkip)
            UIMainController.Open<UIUpdatePopup>();
        GameHost.Game.SoftReset();
        game.Step(1);
        // Only the update that is required may outlast both Escape and the reset.
        Assert.Equal(isTold && !maySkip, game.IsOpen("UpdatePopup"));
    }

    [Fact]
    public void Without_a_server_every_request_ends_with_an_error()
    {
        using var game = GameHost.StartOnMap();
        // The request must end by itself and not wait for a server that never comes.
        var request = GameServer.Instance.Ask<LoginData>("social.personalrank");
        game.WaitFor(() => request.IsDone);
        Assert.Equal(GameServerResponseStatus.GameError, request.Answer!.Status);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_request_reaches_a_server_that_is_back_and_fails_within_8_seconds_if_it_is_not()
    {
        string right = address;
        address = "http://localhost:1/";
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        // Six minutes of failed attempts make the pauses between logins long. A request must not
        // have to wait for the next one.
        for (int minute = 0; minute < 6; minute++)
        {
            game.App.Step(60);
            game.Step();
        }
        Assert.Equal(GameServerResponseStatus.GameError, Ask());
        address = right;
        UseServer();
        Assert.Equal(GameServerResponseStatus.Ok, Ask());
        // The restarted server has lost its data, so it no longer knows the player.
        Restart(DeleteDatabase);
        UseServer();
        Assert.Equal(GameServerResponseStatus.Ok, Ask());

        GameServerResponseStatus Ask()
        {
            double asked = App.Clock.RealNow;
            var request = GameServer.Instance.Ask<object>("mails.lifesenttoday");
            game.WaitFor(() => request.IsDone);
            // Measured on the game's clock. The extra tenth of a second leaves room for the last
            // frame.
            Assert.InRange(App.Clock.RealNow - asked, 0, 8.1);
            return request.Answer!.Status;
        }
    }

    [Fact]
    public void A_game_that_was_offline_logs_in_at_once_when_the_player_returns_to_it()
    {
        string right = address;
        address = "http://localhost:1/";
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        // After several failures, the game waits more than a minute between two attempts.
        for (int attempt = 0; attempt < 9; attempt++)
        {
            game.App.Step(100);
            game.Step(.1f);
        }
        // The server comes back only while the game is minimised, so nothing but the return can
        // cause the quick login. The usual pause would be far longer than the 2 seconds allowed.
        game.Minimise();
        address = right;
        UseServer();
        game.Restore();
        double returned = App.Clock.RealNow;
        game.WaitFor(() => GameServer.Instance.IsOnline);
        Assert.InRange(App.Clock.RealNow - returned, 0, 2);
    }

    [Fact]
    public void A_server_restored_from_its_backup_does_not_give_back_spent_coins()
    {
        using var game = StartOnline(Data);
        game.WaitFor(() => CoinsOnServer() == 1000);
        // The copy is made during the restart and holds the save with 1000 coins.
        Restart(() => File.Copy(DatabaseFile, DatabaseFile + ".copy", overwrite: true));
        UseServer();
        GameHost.Game.AddRewardCoins(-600);
        game.WaitFor(() => CoinsOnServer() == 400);
        // The database is now unreadable, so the server falls back to its copy and knows 1000
        // coins again, although the player has spent 600 of them.
        Restart(() => File.WriteAllText(DatabaseFile, "noise"));
        Assert.Equal(1000, CoinsOnServer());
        UseServer();
        // The server gets the newer save back although nobody plays.
        game.App.Step(300);
        game.WaitFor(() => CoinsOnServer() == 400);
        Assert.Equal(400, GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_request_made_during_a_failing_login_succeeds_with_the_next_login()
    {
        var failing = new TaskCompletionSource();
        var connection = new ResponseLosingConnection { Holds = ("link.login.v3", failing.Task) };
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => connection.IsHolding);
        var request = GameServer.Instance.Ask<object>("mails.lifesenttoday");
        // The request is now waiting for a login that is about to fail.
        game.Step(.1f);
        // No request has this name, so the next login passes freely while the held one fails.
        connection.Holds = ("nothing", Task.CompletedTask);
        failing.SetException(new HttpRequestException("the connection broke"));
        game.WaitFor(() => request.IsDone);
        Assert.Equal(GameServerResponseStatus.Ok, request.Answer!.Status);
    }

    [Fact]
    public void An_old_save_restored_and_played_offline_does_not_replace_the_servers_copy_unasked()
    {
        string file = Path.Combine(Data, "data.json");
        byte[] old;
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
        {
            game.WaitFor(() => CoinsOnServer() == 1000);
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1001);
            // Keeps the file as it was with 1001 coins, before the player went on to 6000.
            old = File.ReadAllBytes(file);
            GameHost.Game.AddRewardCoins(4999);
            game.WaitFor(() => CoinsOnServer() == 6000);
        }
        File.WriteAllBytes(file, old);
        using (var offline = GameHost.StartOnMap(Data))
        {
            GameHost.Game.AddRewardCoins(1);
            offline.Step().Close();
        }
        // An hour later, so the restored save with 1002 coins is the newer one by date. A game
        // that trusted the date alone would replace the 6000 coins.
        using var again = GameHost.StartOnMap(Data, settings => settings with { StartTime = settings.StartTime.AddHours(1) }, () => UseServer());
        again.WaitFor(() => again.IsOpen("SavesResolverWindow"));
        Assert.Equal(6000, CoinsOnServer());
    }

    [Fact]
    public void A_killed_game_continued_before_the_saves_are_compared_causes_no_save_question()
    {
        var (saved, compared) = (new TaskCompletionSource(), new TaskCompletionSource());
        var connection = new ResponseLosingConnection();
        string left;
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection)))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            // Holds the answer to the first upload, so that the second coin is saved while the
            // first is still on its way.
            connection.Holds = ("state.save", saved.Task);
            GameHost.Game.AddRewardCoins(1);
            game.Step(2);
            // The game saves again before the server has answered the first upload.
            GameHost.Game.AddRewardCoins(1);
            game.Step();
            saved.SetResult();
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            game.Step();
            left = CopyAfterKill(Data);
        }
        connection = new() { Holds = ("state.load", compared.Task) };
        using var again = GameHost.StartOnMap(left, settings => settings with { StartTime = settings.StartTime.AddHours(1) }, () => UseServer(connection));
        // Spends coins before the held comparison can finish. The save on the server is then
        // simply an earlier state of this one, which is no reason for a question: 1002 - 500 =
        // 502.
        GameHost.Game.TrySpendCoins(500);
        compared.SetResult();
        again.WaitFor(() => GameServer.Instance.IsServerUpToDate || again.IsOpen("SavesResolverWindow"));
        Assert.False(again.IsOpen("SavesResolverWindow"));
        Assert.Equal(502, CoinsOnServer());
    }

    [Fact]
    public void The_log_says_once_for_each_outage_why_the_game_cannot_log_in()
    {
        var warnings = new List<string>();
        var connection = new ResponseLosingConnection { IsCut = true };
        using var game = GameHost.StartOnMap(Data, prepare: () =>
        {
            UseServer(connection);
            App.Log.Written += (level, text, _) => warnings.AddRange(level == LogLevel.Warning ? [text] : []);
        });
        // Many attempts fail in these 100 seconds, but they belong to one outage and give one
        // warning.
        game.WaitFor(() => warnings.Count > 0).Step(100);
        Assert.Equal(["cannot log in to the game server: the connection is cut"], warnings);
        connection.IsCut = false;
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // A second outage after a good connection must be logged again.
        connection.IsCut = true;
        // The next check for news.
        game.App.Step(300);
        game.WaitFor(() => warnings.Count > 1);
    }

    // A busy server processes an upload only after the game has given up on it and has compared its save with the server's copy.
    [Fact]
    public void An_upload_that_the_server_processes_late_causes_no_save_question()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        connection.IsCut = true;
        GameHost.Game.AddRewardCoins(300);
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        var progress = StorageController.Progress;
        // Builds the body of the upload that was cut off, with the save of 1300 coins and the date
        // of the save before it. It is taken now, before the coins change again.
        string sent = $$"""{"state":{{StorageController.Instance.data}},"previous":{{progress.LastSaveDate}}}""",
            sync = progress.syncValue;
        GameHost.Game.AddRewardCoins(50);
        connection.IsCut = false;
        // The changed value shows that the game has compared its save with the server's, so the
        // old upload comes after that.
        game.WaitFor(() => progress.syncValue != sync);
        UploadLate(sent);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate || game.IsOpen("SavesResolverWindow"));
        Assert.False(game.IsOpen("SavesResolverWindow"));
        // 1000 + 300 + 50: the late upload with 1300 must not have the last word.
        Assert.Equal(1350, CoinsOnServer());
    }

    // The answer arrives just after the player has minimised the game. They return the next day, without a connection.
    [Fact]
    public void The_time_in_an_answer_that_waited_while_the_game_was_minimised_is_ignored()
    {
        var (connection, answer) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        connection.Holds = ("state.save", answer.Task);
        GameHost.Game.AddRewardCoins(50);
        game.WaitFor(() => connection.IsHolding);
        int before = GameServerTimer.GetServerTime();
        game.Minimise();
        connection.IsCut = true;
        answer.SetResult();
        // Makes sure that the answer has arrived in the background before the long pause begins.
        MonitoredConnection.WaitForBackgroundWork();
        game.Idle(TimeSpan.FromHours(20)).Restore();
        game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.NotConnected);
        // The clock must have moved by the 20 hours away. Taking the time in the old answer as the
        // present would lose them.
        Assert.InRange(TimeSpan.FromSeconds(GameServerTimer.GetServerTime() - before).TotalHours, 20, 20.1);
    }

    [Fact]
    public void Coins_won_during_an_upload_reach_the_server_too()
    {
        var (connection, answer) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        connection.Holds = ("state.save", answer.Task);
        GameHost.Game.AddRewardCoins(50);
        game.WaitFor(() => connection.IsHolding);
        GameHost.Game.AddRewardCoins(7);
        // Lets the game save the 7 coins while the upload of the 50 still waits for its answer.
        // That answer must not mark the newer save as uploaded.
        game.Step();
        answer.SetResult();
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.Equal(1057, CoinsOnServer());
    }

    [Fact]
    public void Offline_progress_is_uploaded_even_if_the_clock_was_set_back()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
            game.WaitFor(() => CoinsOnServer() == 1000);
        // The offline save gets an earlier date than the server's copy. By date alone it would
        // seem outdated, and the 900 spent coins would come back.
        using (var game = GameHost.StartOnMap(Data, settings => settings with { StartTime = settings.StartTime.AddDays(-1) }))
        {
            GameHost.Game.TrySpendCoins(900);
            game.Step();
        }
        using (var game = GameHost.StartOnMap(Data, settings => settings with { StartTime = settings.StartTime.AddDays(-1) }, () => UseServer()))
            game.WaitFor(() => CoinsOnServer() == 100);
    }

    [Fact]
    public void The_game_stays_online_and_knows_the_time_at_a_server_that_answers_only_what_is_necessary()
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(new TerseConnection()));
        game.WaitFor(() => CoinsOnServer() == 1000 && GameServer.Instance.IsServerUpToDate);
        // The time must be known even though the connection removes "ts" from the answers to
        // uploads.
        Assert.Equal(GameServerTimerStatus.Reliable, GameServerTimer.Status);
    }

    /// <summary>When the player minimises the game, it sends all events that are left at once. A server allows 300 connections from an address.</summary>
    [Fact]
    public void A_game_that_sends_much_at_once_opens_only_a_few_connections()
    {
        // Port 0 lets the system pick a free port.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        using var client = new HttpClient(OutwardProxy.CreateHandler());
        // Nobody answers these requests, so none of them gives its connection back for another to
        // use.
        for (int i = 0; i < 50; i++)
            _ = client.GetAsync($"http://{server.LocalEndpoint}/");
        var open = new List<TcpClient> { server.AcceptTcpClient() };
        // Counts connections until none has come for half a second.
        while (SpinWait.SpinUntil(server.Pending, TimeSpan.FromSeconds(.5)))
            open.Add(server.AcceptTcpClient());
        Assert.InRange(open.Count, 2, 8);
        open.ForEach(static connection => connection.Dispose());
    }

    void UploadLate(string save) => Post("state.save", save, LogInHere().Session).Wait();

    /// <summary>
    /// Logs in 60 new players, named 0 to 59, from one address. The header remains on the shared
    /// client for the rest of the test.
    /// </summary>
    void UseUpNewPlayers(string from)
    {
        client.DefaultRequestHeaders.Add(ProxiedConnection.Header, from);
        for (int i = 0; i < 60; i++)
            LogIn($"{i}").Wait();
    }

    /// <summary>Adds the client's address to each request, as a proxy in front of the server does. Also counts logins.</summary>
    sealed class ProxiedConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        public const string Header = "X-Forwarded-For";

        /// <summary>
        /// Volatile, because the test changes the address while requests may run on other threads.
        /// Each request reads it anew, so a change counts from the next one on.
        /// </summary>
        public required volatile string Address;
        public volatile int Logins;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            request.Headers.Add(Header, Address);
            if (request.RequestUri!.AbsolutePath.EndsWith("link.login.v3"))
                Logins++;
            return base.SendAsync(request, cancellation);
        }
    }

    /// <summary>Answers every request with the newest build, 110, and the oldest that may still play, 100. It logs nobody in.</summary>
    sealed class NewerBuildConnection : HttpMessageHandler
    {
        public int Answers { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            Answers++;
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent("""{"data":{"android":110,"androidLeast":"100"}}""") });
        }
    }

    /// <summary>
    /// A connection to a server that answers the request for a new player's save with nothing but the status, and an upload with nothing but the save's date.
    /// </summary>
    sealed class TerseConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // The real server handles the request first. Only its answer is shortened, so the save
            // is stored as usual.
            var answer = await base.SendAsync(request, cancellation);
            if (request.RequestUri!.AbsolutePath.EndsWith("state.load"))
                answer.Content = new StringContent("""{"status":"ok"}""");
            if (request.RequestUri.AbsolutePath.EndsWith("state.save"))
            {
                var uploaded = JsonNode.Parse(await answer.Content.ReadAsStringAsync(cancellation))!;
                uploaded["data"]!.AsObject().Remove("ts");
                answer.Content = new StringContent(uploaded.ToJsonString());
            }
            return answer;
        }
    }

    /// <summary>Delays the request to remove the player's data until <see cref="MayRemove"/> is completed.</summary>
    sealed class SlowRemovalConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        public readonly TaskCompletionSource MayRemove = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Waits before the request is passed on, so the server still has the data until the
            // test completes the task. Other requests are not delayed.
            if (request.RequestUri!.AbsolutePath.EndsWith("data.remove"))
                await MonitoredConnection.HoldBack(request, MayRemove.Task);
            return await base.SendAsync(request, cancellation);
        }
    }
}
