using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class ClanTests : OnlineGameTest
{
    const int Price = 50_000;

    LineThatLosesAnswers line = new();

    static OwnProfile Me => OwnProfile.Instance!;

    static List<UISearchClanItem> Clans => App.Root.GetAllBelow<UISearchClanItem>();

    [Theory]
    [InlineData(1, "clan.closed", "clan.find")]
    [InlineData(0, "clan.find", "clan.closed")]
    public void Clans_open_above_their_level_and_say_so_before(int level, string shown, string hidden)
    {
        using var game = Start(opensAbove: level);
        game.Choose("Tab.Clan");
        Assert.NotNull(game.Find(shown));
        Assert.Null(game.Find(hidden));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_has_no_name_gives_himself_one_and_joins_once_however_often_he_taps()
    {
        using var game = Start();
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        var row = Clans[0];
        string clan = row.Name;
        game.Tap(row.Find("clan.join")!).Step(1);
        game.Press(Key.Escape).Step(1);
        Assert.Equal("", Me.Profile.clantag);

        game.Tap(row.Find("clan.join")!).Step(1);
        game.Type("Zoë");
        game.Press(Key.Enter);
        ((Button)row.Find("clan.join")!).Click();
        game.WaitFor(() => Me.Clan?.clantag == clan && game.Find("clan.chat") != null).Step(1);
        Assert.False(game.IsOpen("LostConnection"));
        Assert.Equal("Zoë", Me.Profile.nick);

        game.Choose("clan.people").WaitFor(() => App.Root.GetAllBelow<UIClanMemberItem>().Count > 3);
        game.Choose("LeaveClan").Choose("Button.Yes").WaitFor(() => game.Find("clan.find") != null);
        Assert.Equal("", Me.Profile.clantag);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("Moles", 0)]
    [InlineData("Mole", 0)]
    [InlineData("Mole\u00a0", 0)]
    [InlineData("\u202eMol\u200b", Price)]
    [InlineData("Mol", Price)]
    [InlineData("Mol'", Price)]
    [InlineData("''''", Price)]
    public void A_clan_is_paid_for_when_it_stands(string name, int left)
    {
        using var game = Start(coins: Price);
        FoundClan(game, name);
        if (left == 0) game.WaitFor(() => Me.Clan?.name == name.Trim());
        else game.Step(1);
        Assert.Equal((left, left == 0), (GameHost.Game.GetCoins(), Me.Clan != null));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_hears_nothing_of_the_clan_that_he_has_joined_waits_until_he_does()
    {
        using var game = Start();
        line.Loses = "social.requestclaninfo";
        var joining = GameServer.Instance!.PostJoinOrLeftClan("CLOVER", join: true);
        game.WaitFor(() => joining.IsDone && line.HasLost);
        game.Choose("Tab.Clan").Step(1);
        Assert.Null(game.Find("clan.chat.ask"));
        line.Loses = "nothing";
        game.WaitFor(() => game.Find("clan.chat.ask") != null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_has_joined_a_clan_is_in_it_though_the_answer_was_lost()
    {
        using var game = Start();
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        line.Loses = "social.clanjoinleft";
        game.Tap(Clans[0].Find("clan.join")!);
        game.WaitFor(() => game.Find("clan.chat") != null);
        game.Step(1);
        Assert.False(game.IsOpen("LostConnection"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Whom_the_server_does_not_answer_asks_it_once_more_with_a_tap()
    {
        using var game = Start(coins: 2 * Price);
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        InVain(() => game.Tap(Clans[0].Find("clan.join")!)).WaitFor(() => Me.Clan != null && game.Find("clan.chat") != null).Step(1);
        game.Choose("clan.people").WaitFor(() => App.Root.GetAllBelow<UIClanMemberItem>().Count > 3);
        InVain(() => game.Choose("LeaveClan").Choose("Button.Yes")).WaitFor(() => Me.Profile.clantag == "" && game.Find("clan.find") != null).Step(1);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(1);
        InVain(() => FoundClan(game, "Moles")).WaitFor(() => Me.Clan?.name == "Moles");
        Assert.Equal(Price, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);

        GameHost InVain(Action begin)
        {
            line.IsCut = true;
            begin();
            game.WaitFor(() => game.IsOpen("LostConnection"));
            line.IsCut = false;
            return game.Choose("Accept");
        }
    }

    [Fact]
    public void Who_does_not_wait_for_a_slow_answer_plays_on_undisturbed()
    {
        using var game = Start();
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        var release = new TaskCompletionSource();
        line.Holds = ("social.clanjoinleft", release.Task);
        game.Tap(Clans[0].Find("clan.join")!).Step(9);
        game.Choose("WaitBackground.GoOn").Choose("Close");
        release.SetResult();
        game.WaitFor(() => Me.Clan != null).Step(1);
        Assert.False(game.IsOpen("MyClanPopup"));
        game.Choose("Tab.Clan");
        Assert.NotNull(game.Find("clan.chat"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_does_not_wait_for_his_clan_is_not_held_up_once_more()
    {
        using var game = Start(coins: Price);
        TaskCompletionSource profile = new(), founding = new();
        line.Holds = ("social.requestuserprofile", profile.Task);
        ClanDesk.Instance!.Found(new() { name = "Moles" });
        game.WaitFor(() => line.IsHolding).Step(9);
        game.Choose("WaitBackground.GoOn");
        (line.Holds, line.IsHolding) = (("social.clancreate", founding.Task), false);
        profile.SetResult();
        game.WaitFor(() => line.IsHolding).Step(1);
        Assert.False(game.IsOpen("WaitBackground"));
        founding.SetResult();
        game.WaitFor(() => Me.Clan?.name == "Moles").Step(1);
        Assert.Equal((0, false), (GameHost.Game.GetCoins(), game.IsOpen("MyClanPopup")));
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(0), InlineData(1)]
    public void Who_lacks_coins_may_get_them_first(int bought)
    {
        using var game = Start(coins: Price - 1);
        FoundClan(game, "Moles");
        game.Step(1);
        Assert.True(game.IsOpen("BankShopPopup"));
        GameHost.Game.AddRewardCoins(bought);
        game.Choose("Close");
        AgreeToPrice(game);
        if (bought == 0) game.Step(1);
        else game.WaitFor(() => Me.Clan != null);
        Assert.Equal((1 - bought) * (Price - 1), GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_gets_no_coins_is_not_asked_for_a_name_in_vain()
    {
        using var game = Start(coins: Price - 1);
        game.Choose("Tab.Clan").Choose("clan.new").Choose("ClanName").Type("Moles").Press(Key.Enter).Type("We dig.").Press(Key.Enter).Step(1);
        // He has written his words, and bought nothing yet.
        Assert.False(game.IsOpen("BankShopPopup"));
        game.Choose("clan.found").Step(1);
        Assert.True(game.IsOpen("BankShopPopup"));
        game.Choose("Close").Step(1);
        Assert.Equal("MyClanPopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
    }

    [Fact]
    public void A_clan_that_the_server_refuses_costs_nothing()
    {
        using var game = Start(coins: Price);
        // He has joined one on another computer.
        FoundClan(game, "Moles", meanwhile: () => JoinElsewhere("CLOVER"));
        game.WaitFor(() => Me.Clan?.clantag == "CLOVER");
        Assert.Equal(Price, GameHost.Game.GetCoins());
    }

    [Fact]
    public void What_was_held_back_for_a_clan_comes_back_when_the_server_refuses_it()
    {
        using var game = Start(coins: Price);
        ClanDesk.Instance!.Found(new() { name = "\t" });
        game.WaitFor(() => GameHost.Game.GetCoins() == 0);
        game.WaitFor(() => GameHost.Game.GetCoins() == Price);
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_clan_whose_answer_was_lost_is_paid_for_once_also_after_a_kill(bool isKilled)
    {
        string data = Path.Combine(folder, "player");
        using (var game = Start(coins: Price + 100, data: data))
        {
            line.Loses = "social.clancreate";
            FoundClan(game, "Moles");
            // The frame may take so long that the server is done before it ends.
            SpinWait.SpinUntil(() => line.HasLost, millisecondsTimeout: 100);
            game.WaitFor(() => line.HasLost);
            // He cannot spend meanwhile what it costs.
            Assert.Equal(100, GameHost.Game.GetCoins());
            // Whoever is dead says nothing more.
            line.IsCut = isKilled;
            if (isKilled) data = LeftIn(data);
            else game.WaitFor(() => GameHost.Game.GetCoins() == 100);
        }
        using (var game = Start(data: data))
        {
            game.WaitFor(() => Me.Clan?.name == "Moles" && GameHost.Game.GetCoins() == 100);
            GameServer.Instance!.RequestUserProfile(AppUtils.GetUserTag());
            game.App.Step(1);
            Assert.Equal(100, GameHost.Game.GetCoins());
        }
    }

    [Fact]
    public void The_founder_changes_his_clan_and_it_stays_open_as_it_was()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null && !game.IsOpen("WaitBackground")).Step(1);
        game.Choose("clan.people").Choose("EditClan");
        game.Find<DropDown>("Status").Selected = 1;
        game.Choose("clan.save").WaitFor(() => Me.Clan?.status == (int)ClanStatus.Closed);
        Assert.Equal("Moles", Me.Clan!.name);
        Assert.True(SpecialOffer.Conditions[SpecialOfferLocation.TeamGift]!());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_tap_on_a_clan_opens_its_tent_and_whom_it_does_not_take_reads_why()
    {
        using var game = Start();
        game.Choose("Tab.Leaderboard").Choose("Clans").WaitFor(() => App.Root.GetAllBelow<UIGlobalRankClanItem>().Count > 3);
        App.Root.GetAllBelow<UIGlobalRankClanItem>().Find(row => row.Name == "BIGTOP")!.Click();
        game.WaitFor(() => App.Root.GetAllBelow<UIClanMemberItem>().Count > 3).Step(1);
        game.Choose("clan.join");
        Assert.Contains(Language.Get("clan.statusfull"), App.Root.GetAllBelow<Label>().Select(label => label.Text));

        Me.Rename("Zoë");
        game.Choose("Button.Yes");
        Assert.False(game.IsOpen("ClanInfoPopup"));
        UIClanInfoPopup.Open(new() { clantag = "CLOVER" });
        game.WaitFor(() => App.Root.GetAllBelow<UIClanMemberItem>().Count > 3).Step(1);
        game.Choose("clan.join").WaitFor(() => Me.Clan?.clantag == "CLOVER");
        game.Step(2);
        Assert.True(game.IsOpen("MyClanPopup") && !game.IsOpen("ClanInfoPopup") && !game.IsOpen("LeaderboardPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_clan_that_a_friend_has_just_founded_is_found_by_part_of_its_name_by_its_code_and_by_the_whole_invitation()
    {
        using var game = Start();
        game.Choose("Tab.Clan").WaitFor(() => Clans.Count > 3);
        string code = FoundElsewhere("Élan Vital");
        foreach (string wanted in (string[])["élan", "vital", code.ToLowerInvariant(), Language.Get("clan.invite.words", "Élan Vital", 8, $"#{code}")])
        {
            Search("Clov_");
            game.WaitFor(() => Clans.Count == 0);
            Search(wanted);
            game.WaitFor(() => Clans.Count == 1 && Clans[0].Name == code);
        }

        void Search(string text)
        {
            App.Clipboard.Text = text;
            game.Tap("Search").Press(Key.SelectAll).Press(Key.Paste).Tap("Find");
        }
    }

    [Fact]
    public void The_founder_sees_who_comes_and_who_was_sent_away_while_he_looks()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null && !game.IsOpen("WaitBackground")).Step(1);
        game.Choose("clan.people");
        string friend = (string)AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan!.clantag}}","join":true}""")!["usertag"]!;
        game.WaitFor(() => game.Find(friend) != null && Says("2/50"));
        AskElsewhere("social.saveusernick", """{"nick":"Ann"}""");
        game.WaitFor(() => Says("Ann")).Step(1);
        // With what the server says of him: if that came later, he would be in no clan any more.
        game.Choose(friend).WaitFor(() => game.Find("Profile.SendAway") != null && game.Find("Profile.Befriend") != null);
        var release = new TaskCompletionSource();
        var line = new LineThatLosesAnswers { Holds = ("clanmembermanage", release.Task) };
        UseServer(line);
        game.Choose("Profile.SendAway").Choose("Button.Yes").WaitFor(() => line.IsHolding);
        // Who taps once more meanwhile is not asked again.
        game.Choose("Profile.SendAway");
        Assert.Null(game.Find("Button.Yes"));
        release.SetResult();
        game.WaitFor(() => game.Find(friend) == null && Says("1/50"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_is_sent_away_while_he_looks_reads_so_and_may_join_another_clan()
    {
        using var game = Start();
        string clan = FoundElsewhere("Moles");
        GameServer.Instance!.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => Me.Clan != null).Choose("Tab.Clan").WaitFor(() => game.Find("clan.chat") != null);
        AskElsewhere("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        game.WaitFor(() => Says(Language.Get("clan.sentaway", "Moles", Countdown.TimeText(3 * DateTimeUtils.SECONDS_IN_DAY - 1))) && Clans.Count > 3);
        game.Choose("Button.Yes").Step(1);
        Assert.False(game.IsOpen("AlertWindowPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Who_is_sent_away_before_he_has_seen_his_clan_reads_so()
    {
        var answers = new TaskCompletionSource();
        var line = new LineThatLosesAnswers { Holds = ("requestclaninfo", answers.Task) };
        using var game = Start();
        UseServer(line);
        string clan = FoundElsewhere("Moles");
        GameServer.Instance!.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => line.IsHolding);
        AskElsewhere("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        game.WaitFor(() => Me.Profile.clantag == "");
        answers.SetResult();
        game.WaitFor(() => Says(Language.Get("clan.sentaway.Title")));
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("social.clanmembermanage", "clan.sentaway.Title", 0, true)]
    [InlineData("social.clanmembermanage", "clan.sentaway.Title", 4, false)]
    [InlineData("social.clanjoinleft", "clan.inherited.Title", 0, false)]
    public void What_others_decide_for_him_he_reads_at_his_next_start_until_he_has_closed_it(string decision, string title, int daysLater, bool waits)
    {
        string data = Path.Combine(folder, "player"), clan = FoundElsewhere("Moles");
        using (var game = Start(data: data))
        {
            GameServer.Instance!.PostJoinOrLeftClan(clan, join: true);
            game.WaitFor(() => Me.Clan != null).Step(1);
            AskElsewhere(decision, $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        }
        clock.Now += TimeSpan.FromDays(daysLater);
        // The first time he leaves before he has read it.
        for (int start = 0; start < 2; start++)
        {
            using var game = Start(data: data);
            // After some days other windows greet him first.
            game.WaitFor(() => Says(Language.Get(title)) || CloseAll()).Step(9);
            string text = App.Root.GetAllBelow<Label>().Find(static label => label.IsActive && label.Text.Contains("Moles"))!.Text;
            Assert.Equal(waits, text.Contains("3 days"));
            if (start == 1) game.Choose("Button.Yes").Step(1);
        }
        using (var game = Start(data: data))
        {
            for (int i = 0; i < 60; i++, Thread.Sleep(5)) game.Step(.1f);
            Assert.False(game.IsOpen("AlertWindowPopup"));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void A_founder_sees_at_once_how_friends_get_in_until_one_has_come()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => game.Find("ClanTicket") != null).Step(3);
        game.Choose("ClanTicket");
        Assert.Equal(Me.Clan!.clantag, App.Clipboard.Text);
        game.Step(3);
        game.Choose("invite.copy");
        Assert.Equal(Me.Clan.clantag, Links.CodeIn(App.Clipboard.Text));
        AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan.clantag}}","join":true}""");
        game.WaitFor(() => game.Find("ClanTicket") == null && App.Root.GetAllBelow<UIClanChatNewsItem>().Exists(static row => row.IsActive));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_founder_reads_what_becomes_of_his_clan_before_he_leaves_it()
    {
        using var game = Start(coins: Price);
        FoundClan(game, "Moles");
        game.WaitFor(() => Me.Clan != null && !game.IsOpen("WaitBackground")).Step(1);
        game.Choose("clan.people").Choose("LeaveClan");
        Assert.True(Says(Language.Get("clan.LeftClanDesc.Alone")));
        game.Choose("Button.No");
        AskElsewhere("social.saveusernick", """{"nick":"Ann"}""");
        AskElsewhere("social.clanjoinleft", $$"""{"clantag":"{{Me.Clan!.clantag}}","join":true}""");
        game.WaitFor(() => Me.Clan!.heirnick == "Ann").Choose("LeaveClan");
        Assert.True(Says(Language.Get("clan.LeftClanDesc.Heir", "Ann")));
        Assert.Empty(game.Errors);
    }

    static bool CloseAll()
    {
        UIMainController.Instance.CloseAllWindowByEscape();
        return false;
    }

    static bool Says(string text) => App.Root.GetAllBelow<Label>().Any(label => label.IsActive && label.Text == text);

    /// <summary>Returns the clan's code.</summary>
    string FoundElsewhere(string name) =>
        (string)AskElsewhere("social.clancreate", $$$"""{"claninfo":{"name":"{{{name}}}"}}""")!["clantag"]!;

    /// <summary>A friend does something.</summary>
    JsonNode? AskElsewhere(string path, string body) => Post(path, body, LogIn("friend").Result.Session).Result["data"];

    void JoinElsewhere(string clan) =>
        Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", LogInHere().Session).Wait();

    static void FoundClan(GameHost game, string name, Action? meanwhile = null)
    {
        Me.Rename("Zoë");
        game.Choose("Tab.Clan").Choose("clan.new");
        game.Find<TextField>("ClanName").Text = name;
        var found = game.Find<Button>("clan.found");
        meanwhile?.Invoke();
        found.Click();
        found.Click();
        AgreeToPrice(game);
    }

    // It takes most of his coins.
    static void AgreeToPrice(GameHost game)
    {
        game.Step(1);
        if (game.IsOpen("AlertWindowPopup")) game.Choose("Button.Yes");
    }

    GameHost Start(int opensAbove = 0, int coins = -1, string? data = null)
    {
        var game = GameHost.StartOnMap(data ?? folder, prepare: () =>
        {
            UseServer(line = new());
            ResourceManager.GetGameSettings().ClanOpenMatch3Level = opensAbove;
        });
        game.WaitFor(() => GameServer.Instance!.IsOnline);
        if (coins >= 0) GameHost.Game.SetCurrency(coins, SoftCurrencyType.Coins);
        return game;
    }
}
