using System.Net;
using Hopreel.Game.Net;

namespace Hopreel.Tests.Game.Net;

public sealed class GameServerTests : OnlineGameTest
{
    string Data => Path.Combine(folder, "player");

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_happens_on_the_line_the_game_goes_on_and_the_newest_save_arrives(int seed)
    {
        var line = new TroubledLine(seed);
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        int coins = GameHost.Game.GetCoins();
        // How many calls that brings is up to the server's pace.
        for (int i = 1; i <= 400 || (line.Calls <= 20 && i < 20_000); i++)
        {
            GameHost.Game.AddRewardCoins(i % 3 == 0 ? -7 : 5);
            coins += i % 3 == 0 ? -7 : 5;
            game.App.Step(i % 20 == 0 ? 100 : 1);
            Thread.Sleep(1);
            if (i % 100 == 0)
            {
                Restart();
                UseServer();
            }
            Assert.Equal(coins, GameHost.Game.GetCoins());
        }
        Assert.True(line.Calls > 20);

        line.IsWell = true;
        GameHost.Game.AddRewardCoins(1);
        for (int second = 0; CoinsOnServer() != coins + 1; second++)
        {
            Assert.True(second < 2000, "the newest save never came");
            game.App.Step(1);
        }
        Assert.Equal(coins + 1, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_lost_save_comes_back_before_the_player_is_on_the_map()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
        {
            GameHost.Game.AddRewardCoins(4321);
            game.WaitFor(() => CoinsOnServer() == 5321);
        }
        foreach (string file in Directory.GetFiles(Data, "data.json*").Concat(Directory.GetFiles(Data, "pref*"))) File.Delete(file);
        using (var game = StartToPlay(Data))
        {
            Assert.Equal(5321, GameHost.Game.GetCoins());
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void Who_plays_on_one_computer_after_the_other_has_one_game()
    {
        using (var game = StartOnline(Data)) game.WaitFor(() => GameServer.Instance!.KnowsAll);
        string other = LeftIn(Data);
        int coins = 1000;
        for (int visit = 0; visit < 6; visit++)
        {
            using var game = StartToPlay(visit % 2 == 0 ? Data : other);
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            Assert.Equal(coins, GameHost.Game.GetCoins());
            // Sometimes he wins, sometimes he spends, and sometimes he only looks.
            if (visit % 3 == 0) GameHost.Game.AddRewardCoins(5000);
            if (visit % 3 == 1) GameHost.Game.TrySpendCoins(2000);
            coins = GameHost.Game.GetCoins();
            game.Step();
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
        }
    }

    [Theory]
    [InlineData("SavesResolver.Here", 1001)]
    [InlineData("SavesResolver.There", 9000)]
    public void Who_has_played_on_another_computer_chooses_his_game(string chosen, int coins)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        SaveElsewhere(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        game.Step(1).Press(Key.Escape).Step(1);

        game.Tap($"{chosen}.Choose").Step(1);
        game.Tap("Button.Yes");
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        Assert.Equal((coins, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == coins + 1);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_keeps_his_game_still_has_it_at_the_next_start_though_the_server_has_not_heard_of_it(bool isSlow)
    {
        var (line, release) = (new LineThatLosesAnswers(), new TaskCompletionSource());
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line)))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            SaveElsewhere(coins: 9000, levels: 4);
            GameHost.Game.AddRewardCoins(500);
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            line.Holds = ("state.load", release.Task);
            line.IsCut = !isSlow;
            game.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
            game.WaitFor(() => line.IsHolding || !GameServer.Instance!.IsOnline);
        }
        release.SetResult();
        using var again = StartToPlay(Data);
        again.WaitFor(() => GameServer.Instance!.KnowsAll);
        Assert.Equal((1500, 1500), (GameHost.Game.GetCoins(), CoinsOnServer()));
    }

    // With 9000 coins elsewhere as he is asked, and others as he answers.
    [Theory]
    [InlineData("SavesResolver.There", 12_000, false, 12_000)]
    [InlineData("SavesResolver.There", 2000, true, 2000)]
    [InlineData("SavesResolver.Here", 9900, false, 1001)]
    [InlineData("SavesResolver.Here", 12_000, true, 1001)]
    public void Who_plays_on_elsewhere_before_he_answers_loses_nothing_of_that_unseen(string chosen, int meanwhile, bool isAskedAgain, int coins)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        SaveElsewhere(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        SaveElsewhere(meanwhile);
        Choose();
        if (isAskedAgain)
        {
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            Assert.Equal(meanwhile, App.Root.GetAllBelow<SaveCard>()[1].Coins);
            Assert.Contains(game.Window("SavesResolverWindow")!.GetAllBelow<Caption>(), static caption => caption.Key == "SavesResolver.PlayedOn");
            Choose();
        }
        game.WaitFor(() => GameServer.Instance!.KnowsAll && GameHost.Game.GetCoins() == coins);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == coins + 1);
        Assert.False(game.IsOpen("SavesResolverWindow"));
        Assert.Empty(game.Errors);

        void Choose() => game.Step(1).Tap($"{chosen}.Choose").Step(1).Tap("Button.Yes");
    }

    [Fact]
    public void Data_is_removed_here_and_on_the_server_or_not_at_all()
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        string player = Proof;
        game.WaitFor(() => CoinsOnServer() == 1000);
        string right = address;
        address = "http://localhost:1/";
        UseServer();
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove");
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.True(File.Exists(Path.Combine(Data, "data.json")));

        address = right;
        UseServer();
        game.Step(1).Tap("Accept");
        game.WaitFor(() => !File.Exists(Path.Combine(Data, "data.json")));
        game.Step(60).Tap("Accept").Step();
        Assert.True(game.App.HasQuit);
        Assert.Equal(0, CoinsOnServer(player));
        game.Dispose();
        Assert.Empty(Directory.GetFiles(Data, "data.json*"));
        Assert.Empty(Directory.GetFiles(Path.Combine(Data, "events")));
    }

    [Fact]
    public void Whoever_closes_the_window_while_data_is_removed_plays_no_game_that_is_not_saved()
    {
        var line = new SlowToForget();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        string player = Proof;
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove").Press(Key.Escape).Step(1);
        line.Forgets.SetResult();
        game.WaitFor(() => !File.Exists(Path.Combine(Data, "data.json")));
        // Another message takes the place of the last one.
        UILostConnectionPopup.Tell(PopupMessage.PurchaseFailed);
        game.Step(1).Tap("Accept").Step();
        Assert.True(game.App.HasQuit);
        Assert.Equal(0, CoinsOnServer(player));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void What_a_friend_sends_is_told_at_once_also_by_a_server_that_has_started_anew(bool startsAnew)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
        if (startsAnew)
        {
            Restart();
            UseServer();
        }
        double begin = App.Clock.RealNow;
        SendGift();
        game.WaitFor(() => GameServer.Instance!.Messages.Count == 1);
        Assert.InRange(App.Clock.RealNow - begin, 0, 60);
    }

    [Fact]
    public void Data_is_not_removed_while_the_server_has_yet_to_start()
    {
        using var start = new ManualResetEventSlim();
        using var game = GameHost.StartOnMap(Data, prepare: () => GameServer.StartOwnServer = () =>
        {
            start.Wait();
            return address;
        });
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("CONFIRM").Tap("DataRemovePopup.Remove");
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.True(File.Exists(Path.Combine(Data, "data.json")));
        start.Set();
        game.WaitFor(() => GameServer.Instance!.IsOnline);
        game.Step(1).Tap("Accept");
        game.WaitFor(() => !File.Exists(Path.Combine(Data, "data.json")));
    }

    [Fact]
    public void A_server_that_cannot_start_keeps_nobody_waiting_and_is_tried_again()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer())) game.WaitFor(() => CoinsOnServer() == 1000);
        foreach (string file in Directory.GetFiles(Data, "data.json*")) File.Delete(file);
        int attempts = 0;
        using var again = GameHost.StartOnMap(Data, prepare: () => GameServer.StartOwnServer = () => ++attempts == 1 ? throw new IOException("no room") : address);
        again.WaitFor(() => GameServer.Instance!.IsPlayerOnMap, frame: .001f);
        Assert.InRange(App.Clock.RealNow, 0, 2.9);
        again.WaitFor(() => GameServer.Instance!.IsOnline);
        Assert.Equal(2, attempts);
    }

    [Fact]
    public void Who_comes_after_too_many_others_plays_on_alone_until_there_is_room()
    {
        using var server = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "crowded.db"), log: log.Add, clock: clock, proxy: IPAddress.Loopback);
        address = server.Address;
        var line = new LineFrom { Address = "203.0.113.7" };
        BringAllWhoMayCome(line.Address);
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        game.WaitFor(() => line.Logins > 3);
        Assert.Equal((false, false), (GameServer.Instance!.IsOnline, game.IsOpen("LostConnection")));
        game.Choose("Booth").Press(Key.Escape).Step(1);
        // As if an hour had gone by.
        line.Address = "203.0.113.8";
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("0", false, false)]
    [InlineData("110", false, false)]
    [InlineData("105", true, true)]
    [InlineData("95", true, false)]
    public void A_build_that_is_old_is_told_and_one_that_is_too_old_must_go(string build, bool isTold, bool maySkip)
    {
        var line = new VersionsLine();
        using var game = GameHost.StartOnMap(prepare: () =>
        {
            UseServer(line);
            OwnPages.Name();
            ResourceManager.GetGeneralSettings().androidVersionCode = build;
        });
        game.WaitFor(() => isTold ? game.IsOpen("UpdatePopup") : line.Answers > 1);
        Assert.Equal(isTold, game.IsOpen("UpdatePopup"));
        game.Step(2).Press(Key.Escape).Step(2);
        // In a game that has run for days, it comes after all else.
        if (isTold && !maySkip) UIMainController.Open<UIUpdatePopup>();
        GameHost.Game.SoftReset();
        game.Step(1);
        Assert.Equal(isTold && !maySkip, game.IsOpen("UpdatePopup"));
    }

    [Fact]
    public void Without_a_server_every_question_is_refused_and_nobody_waits()
    {
        using var game = GameHost.StartOnMap();
        var question = GameServer.Instance!.Ask<LoginData>("social.personalrank");
        game.WaitFor(() => question.IsDone);
        Assert.Equal(GameServerResponseStatus.GameError, question.Answer!.Status);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_question_finds_a_server_that_is_back_and_keeps_nobody_waiting_for_one_that_is_not()
    {
        string right = address;
        address = "http://localhost:1/";
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        for (int minute = 0; minute < 6; minute++)
        {
            game.App.Step(60);
            game.Step();
            Thread.Sleep(50);
        }
        Assert.Equal(GameServerResponseStatus.GameError, Ask(frame: .002f));
        address = right;
        UseServer();
        Assert.Equal(GameServerResponseStatus.Ok, Ask());
        // It has lost its records, and with them who the player is.
        Restart(DeleteRecords);
        UseServer();
        Assert.Equal(GameServerResponseStatus.Ok, Ask());

        GameServerResponseStatus Ask(float frame = .0005f)
        {
            double asked = App.Clock.RealNow;
            var question = GameServer.Instance!.Ask<object>("mails.lifesenttoday");
            game.WaitFor(() => question.IsDone, frame);
            Assert.InRange(App.Clock.RealNow - asked, 0, 8.1);
            return question.Answer!.Status;
        }
    }

    [Fact]
    public void A_server_that_goes_on_from_its_copy_gives_no_spent_coins_back()
    {
        using var game = StartOnline(Data);
        game.WaitFor(() => CoinsOnServer() == 1000);
        Restart(() => File.Copy(DatabaseFile, DatabaseFile + ".copy", overwrite: true));
        UseServer();
        GameHost.Game.AddRewardCoins(-600);
        game.WaitFor(() => CoinsOnServer() == 400);
        Restart(() => File.WriteAllText(DatabaseFile, "noise"));
        Assert.Equal(1000, CoinsOnServer());
        UseServer();
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == 401);
        Assert.Equal(401, GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_question_is_not_refused_with_a_login_that_fails_while_the_server_comes_back()
    {
        var failing = new TaskCompletionSource();
        var line = new LineThatLosesAnswers { Holds = ("link.login.v3", failing.Task) };
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        game.WaitFor(() => line.IsHolding);
        var question = GameServer.Instance!.Ask<object>("mails.lifesenttoday");
        game.Step(.1f);
        line.Holds = ("nothing", Task.CompletedTask);
        failing.SetException(new HttpRequestException("the line broke"));
        game.WaitFor(() => question.IsDone);
        Assert.Equal(GameServerResponseStatus.Ok, question.Answer!.Status);
    }

    [Fact]
    public void An_old_save_that_he_has_brought_back_and_played_does_not_replace_the_newer_copy_unasked()
    {
        string file = Path.Combine(Data, "data.json");
        byte[] old;
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
        {
            game.WaitFor(() => CoinsOnServer() == 1000);
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1001);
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
        using var again = GameHost.StartOnMap(Data, settings => settings with { Start = settings.Start.AddHours(1) }, () => UseServer());
        again.WaitFor(() => again.IsOpen("SavesResolverWindow"));
        Assert.Equal(6000, CoinsOnServer());
    }

    [Fact]
    public void Who_has_one_game_is_not_asked_which_wherever_it_was_killed()
    {
        var (saved, compared) = (new TaskCompletionSource(), new TaskCompletionSource());
        var line = new LineThatLosesAnswers();
        string left;
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line)))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            line.Holds = ("state.save", saved.Task);
            GameHost.Game.AddRewardCoins(1);
            game.Step(2);
            // This is saved before the server has answered that.
            GameHost.Game.AddRewardCoins(1);
            game.Step();
            saved.SetResult();
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            game.Step();
            left = LeftIn(Data);
        }
        line = new() { Holds = ("state.load", compared.Task) };
        using var again = GameHost.StartOnMap(left, settings => settings with { Start = settings.Start.AddHours(1) }, () => UseServer(line));
        GameHost.Game.TrySpendCoins(500);
        compared.SetResult();
        again.WaitFor(() => GameServer.Instance!.KnowsAll || again.IsOpen("SavesResolverWindow"));
        Assert.False(again.IsOpen("SavesResolverWindow"));
        Assert.Equal(502, CoinsOnServer());
    }

    // The server was busy: it takes what it was sent when the game has given that up, and looked what the server has.
    [Fact]
    public void Who_has_one_game_is_not_asked_which_though_it_reaches_the_server_late()
    {
        var line = new LineThatLosesAnswers();
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        line.IsCut = true;
        GameHost.Game.AddRewardCoins(300);
        game.WaitFor(() => !GameServer.Instance!.IsOnline);
        var progress = StorageController.Progress;
        string sent = $$"""{"state":{{StorageController.Instance!.data}},"previous":{{progress.LastSaveDate}}}""", sync = progress.syncValue;
        GameHost.Game.AddRewardCoins(50);
        line.IsCut = false;
        game.WaitFor(() => progress.syncValue != sync);
        Arrive(sent);
        game.WaitFor(() => GameServer.Instance!.KnowsAll || game.IsOpen("SavesResolverWindow"));
        Assert.False(game.IsOpen("SavesResolverWindow"));
        Assert.Equal(1350, CoinsOnServer());
    }

    [Fact]
    public void What_was_played_offline_counts_also_when_the_clock_was_set_back()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer())) game.WaitFor(() => CoinsOnServer() == 1000);
        using (var game = GameHost.StartOnMap(Data, settings => settings with { Start = settings.Start.AddDays(-1) }))
        {
            GameHost.Game.TrySpendCoins(900);
            game.Step();
        }
        using (var game = GameHost.StartOnMap(Data, settings => settings with { Start = settings.Start.AddDays(-1) }, () => UseServer()))
            game.WaitFor(() => CoinsOnServer() == 100);
    }

    void Arrive(string save) => Post("state.save", save, LogInHere().Session).Wait();

    void BringAllWhoMayCome(string from)
    {
        client.DefaultRequestHeaders.Add(LineFrom.Header, from);
        for (int i = 0; i < 60; i++) LogIn($"{i}").Wait();
    }

    /// <summary>To a server behind a proxy, which passes on from where the game calls.</summary>
    sealed class LineFrom() : DelegatingHandler(new SocketsHttpHandler())
    {
        public const string Header = "X-Forwarded-For";

        public required volatile string Address;
        public volatile int Logins;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            request.Headers.Add(Header, Address);
            if (request.RequestUri!.AbsolutePath.EndsWith("link.login.v3")) Logins++;
            return base.SendAsync(request, cancellation);
        }
    }

    /// <summary>Knows the builds, and nobody.</summary>
    sealed class VersionsLine : HttpMessageHandler
    {
        public int Answers { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            Answers++;
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent("""{"data":{"android":110,"androidLeast":"100"}}""") });
        }
    }

    sealed class SlowToForget() : DelegatingHandler(new SocketsHttpHandler())
    {
        public readonly TaskCompletionSource Forgets = new();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            if (request.RequestUri!.AbsolutePath.EndsWith("data.remove")) await Forgets.Task;
            return await base.SendAsync(request, cancellation);
        }
    }
}
