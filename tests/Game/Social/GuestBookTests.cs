using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class GuestBookTests : OnlineGameTest
{
    GameHost Start(string computer) => GameHost.StartOnMap(Path.Combine(folder, computer), prepare: () => UseServer());

    internal static void Sign(GameHost game, string name, string word)
    {
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Type(name).Press(Key.Tab).Type(word).Press(Key.Enter);
        WaitForInk(game);
        WaitForGame(game);
    }

    // Who is new says that his word is right.
    static void WaitForInk(GameHost game) => game.WaitFor(() =>
    {
        if (game.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true) game.Tap("Button.Yes");
        return GameServer.Guest != null;
    });

    // Until it is clear to which game his name leads.
    static void WaitForGame(GameHost game)
    {
        game.Step(3);
        game.WaitFor(() => !game.IsOpen("WaitBackground")).Step(1);
    }

    // Plays on, with so many coins, until the server has them. From then on he would miss his game.
    void Earn(GameHost game, int coins)
    {
        StorageController.Progress.HighestLevel = Math.Max(StorageController.Progress.HighestLevel, 2);
        GameHost.Game.SetCurrency(coins, SoftCurrencyType.Coins);
        GameHost.Game.AddRewardCoins(1);
        game.WaitFor(() => CoinsOnServer() == coins + 1);
    }

    // Maple signs there, has the present, and leaves with 7001 coins. Returns what proves her game.
    string PlayOnFirst()
    {
        using var game = Start("first");
        game.WaitFor(() => CoinsOnServer() == 1000);
        Sign(game, "Maple", "open sesame");
        Assert.Equal(6000, GameHost.Game.GetCoins());
        Earn(game, 7000);
        return Proof;
    }

    [Theory]
    [InlineData("SavesResolver.There", 7001)]
    [InlineData("SavesResolver.Here", 301)]
    public void Who_signs_on_another_computer_chooses_the_game_that_his_name_leads_to_from_then_on(string chosen, int coins)
    {
        PlayOnFirst();
        using (var game = Start("second"))
        {
            Earn(game, 300);
            UIGameWindow.Instance!.OpenTab(BottomMenu.Settings);
            Sign(game, " maple", "Open Sesame");
            string own = Proof;
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            // That is the answer to his signing, wherever he did it.
            Assert.True(game.IsOpen("Settings"));
            // Won while he thinks about it.
            GameHost.Game.AddRewardCoins(20);
            int before = GameHost.Game.GetCoins(), kept = coins == 301 ? before : coins;
            game.Step(1).Tap($"{chosen}.Choose").Step(1).Tap("Button.Yes");
            game.WaitFor(() => GameHost.Game.GetCoins() == kept && CoinsOnServer() == kept);
            Assert.Equal(before, CoinsOnServer(own));
            Earn(game, coins - 1);
            Assert.Empty(game.Errors);
        }
        // The name leads there on a third one. Whoever signs out goes on with what he has.
        using (var game = Start("third"))
        {
            Sign(game, "Maple", "open sesame");
            // He has not played here yet, so there is nothing to choose.
            Assert.Equal((coins, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
            UIMainController.Open<UIGuestBookPopup>();
            game.Step(1).Tap("GuestBook.LogOut").Step(1).Tap("Button.Yes").Step(1);
            Assert.Null(Device.SocialNetwork.User);
            Earn(game, 50);
            Assert.Empty(game.Errors);
        }
    }

    // Until he may play. Nobody needs to tap that he has waited long enough.
    static void SignAtTitle(GameHost game, bool closesBook = false)
    {
        game.Step(1).Tap("GuestBook").Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        WaitForInk(game);
        if (closesBook) game.Press(Key.Escape).Step(.3f);
        game.WaitFor(() => !game.IsOpen("TitleGuestBook") && !game.IsOpen("WaitBackground")).Step(1);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_signs_at_the_title_comes_in_to_the_game_that_his_name_leads_to(bool closesBook)
    {
        PlayOnFirst();
        using var game = StartToPlay(Path.Combine(folder, "second"));
        SignAtTitle(game, closesBook);
        Assert.Equal((7001, false), (GameHost.Game.GetCoins(), StorageController.Instance!.WaitForReapply));
        game.Tap("Button.Play");
        game.WaitFor(() => UIGameWindow.IsWatched).Step(2);
        Assert.Equal((7001, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    // From the splash scene to the story that newcomers hear in place of the play button.
    GameHost StartStory(HttpMessageHandler? line = null)
    {
        var game = GameHost.Start(Path.Combine(folder, "second"), prepare: () => UseServer(line));
        game.WaitFor(() => game.IsOpen("AcceptTermsPopup")).Step(1).Tap("AcceptTerms.Accept");
        return game.WaitFor(() => game.IsOpen("FirstLoadWindow"));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_signs_on_a_new_computer_while_the_story_is_told_goes_on_with_his_game_at_once(bool closesBook)
    {
        PlayOnFirst();
        using var game = StartStory();
        SignAtTitle(game, closesBook);
        game.WaitFor(() => UIGameWindow.IsWatched).Step(2);
        Assert.Equal((7001, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_signs_while_the_story_is_told_and_has_no_other_game_hears_the_rest_and_has_his_present_on_the_map(bool hasLine)
    {
        using var game = StartStory(new LineThatLosesAnswers { IsCut = !hasLine });
        game.Step(1).Tap("GuestBook").Step(1).Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("FirstLoadWindow"));
        SignAtTitle(game);
        Assert.Equal((true, null, 1000), (game.IsOpen("FirstLoadWindow"), game.Find("GuestBook"), GameHost.Game.GetCoins()));
        game.Tap("Story.Next").Step(5).Tap("Story.Next");
        game.WaitFor(() => UIGameWindow.IsWatched).Step(5);
        Assert.Equal((6000, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Who_signs_at_the_title_and_would_miss_either_game_plays_at_once_and_is_asked_on_the_map(bool closesBook)
    {
        PlayOnFirst();
        string second = Path.Combine(folder, "second");
        using (var game = Start("second")) Earn(game, 300);
        using var again = StartToPlay(second);
        SignAtTitle(again, closesBook);
        Assert.False(again.IsOpen("SavesResolverWindow"));
        again.Tap("Button.Play");
        again.WaitFor(() => again.IsOpen("SavesResolverWindow"));
        again.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");
        again.WaitFor(() => GameHost.Game.GetCoins() == 7001 && GameServer.Instance!.KnowsAll);
        Assert.Empty(again.Errors);
    }

    [Fact]
    public void Who_signs_at_the_title_while_his_game_from_elsewhere_waits_for_him_has_that_at_once()
    {
        string data = Path.Combine(folder, "second");
        using (var game = Start("second"))
        {
            Sign(game, "Maple", "open sesame");
            game.WaitFor(() => CoinsOnServer() == 6000);
            Device.SocialNetwork.LogOut();
            Earn(game, 6000);
            SaveElsewhere(9000, goesOn: true);
        }
        var late = new TaskCompletionSource();
        using var again = GameHost.Start(data, prepare: () => UseServer(new LineThatLosesAnswers { Holds = ("state.load", late.Task) }));
        // Nobody waits so long for the server.
        again.WaitFor(() => again.Find("Button.Play") != null);
        late.SetResult();
        SignAtTitle(again);
        Assert.Equal(9000, GameHost.Game.GetCoins());
    }

    [Fact]
    public void Who_signs_at_the_title_without_a_line_finds_his_name_there_signs_out_with_it_and_has_his_present_on_the_map()
    {
        using var game = GameHost.Start(folder, prepare: () => UseServer(new LineThatLosesAnswers { IsCut = true }));
        Terms.Accept();
        game.WaitFor(() => game.Find("Button.Play") != null, frame: .001f);
        SignAtTitle(game);
        Assert.Equal(("Maple", null, 1000), (game.Find("Greeting")!.GetBelow<KitName>()?.Text, game.Find("GuestBook"), GameHost.Game.GetCoins()));

        game.Tap("Greeting").Step(1).Tap("GuestBook.LogOut").Step(1).Tap("Button.Yes").Step(1).Press(Key.Escape).Step(1);
        Assert.Null(GameServer.Guest);
        game.Tap("GuestBook").Step(1).Press(Key.Escape).Step(1).Tap("Button.Play");
        game.WaitFor(() => GameHost.Game.GetCoins() == 6000);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_has_hardly_played_anywhere_goes_on_where_he_has_had_his_present()
    {
        using (var first = Start("first"))
        {
            Sign(first, "Maple", "open sesame");
            first.WaitFor(() => CoinsOnServer() == 6000);
        }
        using var second = Start("second");
        second.WaitFor(() => CoinsOnServer() == 1000);
        GameHost.Game.AddRewardCoins(20);
        Sign(second, "Maple", "open sesame");
        Assert.Equal(6000, GameHost.Game.GetCoins());
    }

    /// <param name="isLineCut">Just after he has signed on the second computer; else on the first, before his game has come to the server.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void Whose_game_there_does_not_come_after_all_has_his_present_here(bool isLineCut)
    {
        using (var first = GameHost.StartOnMap(Path.Combine(folder, "first"), prepare: () => UseServer(isLineCut ? null : new LineThatTakesNoSaves())))
        {
            Sign(first, "Maple", "open sesame");
            if (isLineCut) first.WaitFor(() => CoinsOnServer() == 6000);
        }
        var line = new LineThatLosesAnswers();
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(line));
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        WaitForInk(game);
        line.IsCut = isLineCut;
        game.Step(20);
        if (game.IsOpen("WaitBackground")) game.Press(Key.Escape).Step(1);
        // From then on he would miss it.
        StorageController.Progress.HighestLevel = 5;
        line.IsCut = false;
        game.WaitFor(() => GameHost.Game.GetCoins() == 6000);
    }

    [Fact]
    public void Who_goes_on_with_a_game_in_another_language_reads_it_in_that_one()
    {
        using (var game = Start("first"))
        {
            game.WaitFor(() => AssetBundlesLoader.Instance.Offered.ContainsKey("lang_es"));
            Language.SwitchLanguage(LanguageCode.ES);
            Sign(game, "Maple", "open sesame");
            Earn(game, 7000);
        }
        using var second = Start("second");
        second.WaitFor(() => AssetBundlesLoader.Instance.Offered.Count > 0 && BackGroundBundlesLoader.Instance!.State == BackGroundBundlesLoader.LoadingState.Done);
        Sign(second, "Maple", "open sesame");
        second.WaitFor(() => Language.CurrentLanguage() == LanguageCode.ES);
    }

    [Fact]
    public void Who_keeps_his_game_at_a_server_that_does_not_know_it_plays_on_and_the_other_game_stays_there()
    {
        using (var game = Start("second"))
        {
            Sign(game, "Maple", "open sesame");
            Earn(game, 300);
        }
        Restart(DeleteRecords);
        string other = PlayOnFirst();
        using var again = Start("second");
        again.WaitFor(() => again.IsOpen("SavesResolverWindow"));
        again.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
        again.WaitFor(() => GameServer.Instance!.KnowsAll);
        Assert.Equal((301, 301, 7001), (GameHost.Game.GetCoins(), CoinsOnServer(), CoinsOnServer(other)));
    }

    [Fact]
    public void A_game_that_was_given_up_does_not_come_back_from_the_computer_where_it_still_runs()
    {
        PlayOnFirst();
        using var second = Start("second");
        Sign(second, "Maple", "open sesame");
        second.WaitFor(() => GameServer.Instance!.KnowsAll && GameHost.Game.GetCoins() == 7001);
        using var first = Start("first");
        first.WaitFor(() => GameServer.Instance!.KnowsAll);
        StorageController.Progress.HighestLevel = 9;
        Earn(first, 20_000);

        second.App.Enter();
        GameHost.Game.AddRewardCoins(1);
        second.WaitFor(() => second.IsOpen("SavesResolverWindow"));
        second.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
        second.WaitFor(() => CoinsOnServer() == 7002);

        // He is asked where he plays it, and nowhere else.
        first.App.Enter();
        GameHost.Game.AddRewardCoins(1);
        first.WaitFor(() => first.IsOpen("SavesResolverWindow"));
        second.App.Enter();
        Earn(second, 7500);
        Assert.False(second.IsOpen("SavesResolverWindow"));
    }

    [Fact]
    public void Who_leaves_a_game_that_he_has_played_long_on_two_computers_leaves_the_better_one()
    {
        PlayOnFirst();
        var line = new LineThatLosesAnswers();
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(line));
        game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
        string own = Proof;
        line.IsCut = true;
        SaveElsewhere(1100, spins: 40);
        (StorageController.Progress.HighestLevel, StorageController.Progress.Spin) = (9, 40);
        GameHost.Game.AddRewardCoins(20_000);
        game.WaitFor(() => !GameServer.Instance!.IsOnline);
        Sign(game, "Maple", "open sesame");
        int left = GameHost.Game.GetCoins();
        line.IsCut = false;
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        game.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001);
        Assert.Equal(left, CoinsOnServer(own));
    }

    [Fact]
    public void Who_signs_while_another_question_waits_for_its_turn_is_not_held_up()
    {
        using var game = Start("first");
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIGameWindow.Instance!.OpenTab(BottomMenu.Settings);
        SaveElsewhere(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        double soon = App.Clock.RealNow + 5;
        game.WaitFor(() => App.Clock.RealNow > soon);
        Sign(game, "Maple", "open sesame");
        Assert.Equal("Settings|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        game.Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    [Fact]
    public void Nobody_leaves_a_game_that_the_server_could_not_take()
    {
        PlayOnFirst();
        using var second = Start("second");
        Earn(second, 300);
        string own = Proof;
        var line = new LineThatTakesNoSaves();
        UseServer(line);
        Sign(second, "Maple", "open sesame");
        int before = GameHost.Game.GetCoins();
        for (int attempt = 1; attempt <= 2; attempt++)
        {
            second.WaitFor(() => second.IsOpen("SavesResolverWindow"));
            Assert.Equal(before, GameHost.Game.GetCoins());
            line.HasRefused = false;
            second.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");
            if (!line.IsWell) second.WaitFor(() => line.HasRefused);
            line.IsWell = true;
        }
        second.WaitFor(() => GameHost.Game.GetCoins() == 7001);
        Assert.Equal(before, CoinsOnServer(own));
    }

    [Fact]
    public void Who_closes_the_book_before_the_ink_is_dry_has_his_present_once()
    {
        using var game = Start("first");
        for (int i = 0; i < 2; i++)
        {
            UIMainController.Open<UIGuestBookPopup>();
            game.Step(1).Tap("Guest").Type("Maple").Tap("Word").Type("open sesame").Tap("GuestBook.Sign").Press(Key.Escape);
            WaitForInk(game);
            WaitForGame(game);
            Assert.Equal(6000, GameHost.Game.GetCoins());
            Device.SocialNetwork.LogOut();
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Whose_battery_dies_before_the_ink_is_dry_has_his_present()
    {
        using var game = Start("first");
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Tap("Word").Type("open sesame").Tap("GuestBook.Sign");
        WaitForInk(game);
        game.Step();
        using var again = GameHost.StartOnMap(LeftIn(Path.Combine(folder, "first")));
        Assert.Equal(6000, GameHost.Game.GetCoins());
    }

    [Fact]
    public void Who_has_not_signed_is_reminded_on_some_levels_until_it_is_enough()
    {
        var line = new LineThatLosesAnswers();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(line)).WaitFor(() => GameServer.Instance!.IsOnline);
        var settings = GameHost.Game.GameSettings;
        (settings.facebook_reminder_min_level, settings.levels_between_facebook_reminder, settings.max_display_attempts_facebook_reminder) = (5, 3, 3);
        var reminder = new GuestBookTooltip();
        var told = new List<int>();
        for (int level = 1; level < 20; level++)
        {
            StorageController.Progress.Level = level;
            // He comes back to the map twice on each.
            for (int visit = 0; visit < 2; visit++)
            {
                if (!reminder.IsReady(GameHost.Game)) continue;
                told.Add(level);
                reminder.Show();
                game.Step(1);
                Assert.True(game.IsOpen("FacebookSignIn"));
                game.Tap("Close").Step(1);
                // Once for each time that he has played.
                Assert.False(UIGameWindow.MayTell);
                game.ComeBack();
            }
        }
        Assert.Equal([5, 8, 11], told);

        settings.max_display_attempts_facebook_reminder = 0;
        Assert.True(reminder.IsReady(GameHost.Game));
        line.IsCut = true;
        StorageController.Instance!.SaveAll();
        game.WaitFor(() => !GameServer.Instance!.IsOnline);
        Assert.False(reminder.IsReady(GameHost.Game));
        line.IsCut = false;
        game.WaitFor(() => reminder.IsReady(GameHost.Game));
        Sign(game, "Zoë", "a magic word");
        Assert.False(reminder.IsReady(GameHost.Game));
    }

    [Fact]
    public void Who_mistypes_his_word_reads_so_before_anything_changes_and_is_welcomed_with_the_right_one()
    {
        PlayOnFirst();
        using var game = Start("second");
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesam").Press(Key.Enter);
        game.WaitFor(() => game.IsOpen("AlertWindowPopup")).Step(1);
        game.Tap("Button.No").Step(1);
        Assert.Equal((null, 1000, true), (Device.SocialNetwork.User, GameHost.Game.GetCoins(), game.IsOpen("FacebookSignIn")));

        game.Type("e").Press(Key.Enter);
        game.WaitFor(() => App.Root.GetAllBelow<Caption>().Exists(static caption => caption.Text == Language.Get("GuestBook.WelcomeBack", "Maple")));
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Another_word_is_another_guest_and_a_lost_connection_in_the_middle_is_tried_again()
    {
        PlayOnFirst();
        using var other = Start("second");
        other.WaitFor(() => CoinsOnServer() == 1000);
        Sign(other, "Maple", "close sesame");
        Earn(other, 9000);
        Assert.False(other.IsOpen("SavesResolverWindow"));

        string right = address;
        address = "http://localhost:1/";
        UseServer();
        Device.SocialNetwork.LogOut();
        Sign(other, "Maple", "open sesame");
        other.App.Step(3);
        address = right;
        UseServer();
        other.WaitFor(() => other.IsOpen("SavesResolverWindow"));
        Assert.Equal(9001, GameHost.Game.GetCoins());
    }

    [Fact]
    public void Who_signs_in_a_new_game_before_the_server_is_there_has_his_own_as_soon_as_it_is()
    {
        PlayOnFirst();
        string right = address;
        address = "http://localhost:1/";
        using var game = Start("second");
        Sign(game, "Maple", "open sesame");
        Assert.Equal(6000, GameHost.Game.GetCoins());
        address = right;
        UseServer();
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 7001);
        Assert.False(game.IsOpen("SavesResolverWindow"));
    }

    sealed class LineThatTakesNoSaves() : DelegatingHandler(new SocketsHttpHandler())
    {
        public bool IsWell, HasRefused;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            if (IsWell || !request.RequestUri!.AbsolutePath.EndsWith("state.save")) return base.SendAsync(request, cancellation);
            HasRefused = true;
            throw new HttpRequestException("the line broke");
        }
    }

    [Fact]
    public void Whom_a_network_names_as_friends_are_friends_here()
    {
        string friend = LetAnnPlay();
        using var game = GameHost.StartOnMap(folder, prepare: () =>
        {
            UseServer();
            Device.SocialNetwork = new NetworkWithFriends();
        });
        bool isFriend = false;
        game.WaitFor(() =>
        {
            GameServer.Instance!.RequestTavFriendList().Tell(answer => isFriend |= answer.arrfriendinfo.Exists(one => one.usertag == friend));
            game.Step(.5f);
            return isFriend;
        });
    }

    // She knows Zoe, too.
    string LetAnnPlay()
    {
        var ann = LogIn("tablet", ""","facebooktoken":"of Ann","facebookid":"77" """).Result;
        Post("facebook.sendmyfriendlist", """{"fbfriendidlist":["78"]}""", ann.Session).Wait();
        return ann.Tag;
    }

    sealed class NetworkWithFriends : ISocialNetwork
    {
        public SocialUser? User { get; } = new("78", "of Zoe", "Zoe");

        public IReadOnlyList<string> Friends => ["77", "79"];

        public void Recognise(string name, string word, Action<SocialUser> whenDone) { }

        public void LogIn(SocialUser user) { }

        public void LogOut() { }
    }
}
