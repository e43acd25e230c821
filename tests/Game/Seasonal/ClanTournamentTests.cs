/*
 * Plays the clan tournament against a game server, with a second account, the friend, acting
 * through direct requests. Each test begins with Start, which sets the shared clock to a Friday
 * and waits for a running round. Moving that clock then ends the round or leads to the next one.
 * Joining, enrolling and claiming are answered by the server, so WaitFor stands before the steps
 * that rely on them. Some tests close the game and open another on the same folder, with or
 * without the server, to see which shields and prizes survive.
 */
using System.Text.Json.Nodes;
using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class ClanTournamentTests : OnlineGameTest
{
    const string Clan = "CLOVER";

    /// <summary>
    /// Looked up at each use, because several tests start a second game and must then see its
    /// tournament.
    /// </summary>
    static Tournament Cup => TournamentsController.Instance.Clan;

    static List<UIGlobalRankPlayerItem> Rows => App.Root.GetAllInChildren<UIGlobalRankPlayerItem>();

    [Fact]
    public void A_player_without_a_clan_is_led_to_the_clans_and_then_gets_the_prizes_of_the_joined_one()
    {
        using var game = Start();
        game.Choose("HUD.Icon.ClanTour").Choose("Button.Yes");
        Assert.True(game.IsOpen("MyClanPopup"));

        OwnProfile.Instance.Rename("Zoë");
        GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
        // The join is only a request. The tournament can be entered once the profile shows the
        // clan.
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(2);
        game.Choose("HUD.Icon.ClanTour").Choose("Go").WaitFor(() => Cup.IsEnrolled);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(2);
        // The standings lead back to the rules, also before the player has collected anything.
        game.Choose("HUD.Icon.ClanTour").Step(7);
        Assert.Equal("Button.OK", game.Choose("icons/help").Find<KitButton>("Go").Word.Key);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(2);
        // Enough shields to overtake the rivals. Ranks count from zero, so the clan leads when
        // Rank is 0.
        Cup.Counter.Add(9000);
        Cup.Collect();
        // The clan's row climbs to first place.
        game.WaitFor(() => Cup.Rank == 0)
            .Choose("HUD.Icon.ClanTour")
            .WaitFor(() => App.Root.GetAllInChildren<UIGlobalRankClanItem>() is [{ Name: Clan }, _, _, _, ..]);
        UIMainController.Instance.CloseAllWindowByEscape();

        // Four days after the Friday of the start, the round is over and its result can be
        // fetched.
        clock.Now += TimeSpan.FromDays(4);
        Cup.RefreshState();
        game.WaitFor(() => Cup.HasResult);
        Cup.OpenWindow();
        // The button must be there while the celebration still plays. The next line then waits for
        // the celebration to end.
        game.WaitFor(() => game.Find("Take") is { IsActiveInTree: true } && App.Root.GetAllInChildren<VictoryCelebration>().Count == 1);
        game.WaitFor(() => App.Root.GetAllInChildren<VictoryCelebration>().Count == 0).Step(1);
        // Read just before the prize is taken. Owned includes pending rewards, so the gift box
        // need not be emptied before the comparison below.
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        game.Choose("Take").WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        // The prize of the best clan, and the one of its best member.
        int won = new[] { TournamentPrizes.Current.clans[0], TournamentPrizes.Current.members[0] }
            .SelectMany(static pack => GiftPack.Of(pack).gifts)
            .Where(static gift => gift.Goods == Goods.Carrots)
            .Sum(static gift => gift.Count);
        // Taking the prize must also end the round for the player: neither a result nor an
        // enrolment may remain.
        Assert.Equal((carrots + won, false), (GameHost.Owned(SoftCurrencyType.Carrot), Cup.HasResult || Cup.IsEnrolled));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Covers both orders: the friend enters before the player joins, or the player is already in a
    /// clan that nobody has entered.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Shields_count_as_soon_as_the_player_is_in_a_clan_that_another_member_has_entered(bool joinsLater)
    {
        using var game = Start();
        if (joinsLater)
            EnterByFriend();
        GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        if (!joinsLater)
        {
            // Being in the clan is not enough. The player gets some time here, so that collecting
            // would show if it began too early.
            game.Step(5);
            Assert.False(Cup.IsCollecting);
            EnterByFriend();
        }
        game.WaitFor(() => Cup.IsCollecting);
    }

    [Fact]
    public void A_player_who_has_collected_shields_reads_before_leaving_the_clan_for_whom_they_count()
    {
        using var game = Start();
        EnterByFriend();
        GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
        game.WaitFor(() => Cup.IsEnrolled);
        // Zero comes first, because the counter keeps its shields: without shields the warning
        // must be missing, with 9 it must appear. Answering No keeps the player in the clan for
        // the second pass.
        foreach (int shields in (int[])[0, 9])
        {
            Cup.Counter.Add(shields);
            ClanActions.Instance.Leave();
            game.Step(1);
            Assert.Equal(shields > 0, App.Root.GetAllInChildren<Label>().Exists(static label => label.Text.Contains(Language.Get("event.ClanLeave"))));
            game.Choose("Button.No").Step(1);
        }
    }

    [Fact]
    public void Shields_count_for_a_new_round_even_while_the_last_result_waits()
    {
        using var game = Start();
        GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.Counter.Add(9);
        // The 9 shields must have reached the server before the clock moves, so that they belong
        // to the old round.
        game.WaitFor(() => Cup.Counter.TakenCount() == 9 && GameServer.Instance.IsServerUpToDate);
        // A week later it is Friday again: the old result waits while the next round already runs.
        clock.Now += TimeSpan.FromDays(7);
        game.WaitFor(() => Cup.HasResult).Step(5);
        Assert.False(Cup.IsCollecting);
        // The player's own enrolment was for the old round. The friend's entry is what lets
        // shields count in the new one.
        EnterByFriend();
        game.WaitFor(() => Cup.IsCollecting);
        Cup.Counter.Add(7);
        Cup.Claim();
        game.WaitFor(() => Cup is { IsRunning: true, IsEnrolled: true });
        // Claiming the old result must neither drop the 7 new shields nor add the 9 old ones. The
        // sum is compared, as some may still be pending.
        Assert.Equal(7, Cup.Counter.TakenCount() + Cup.Counter.PendingCount);
    }

    /// <param name="daysOnline">After 6 days, on Thursday, the game last hears from the server before the round begins.</param>
    /// <param name="isEntered">Whether another member enters the clan before the player comes online again. Otherwise, they do so afterwards.</param>
    [Theory]
    [InlineData(0, true, 1)]
    [InlineData(6, true, 1)]
    [InlineData(0, false, 0)]
    public void Shields_collected_offline_count_if_another_member_has_entered_the_clan_meanwhile(int daysOnline, bool isEntered, int expected)
    {
        using (var game = Start())
        {
            GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
            game.WaitFor(() => OwnProfile.Instance.Clan != null);
            clock.Now += TimeSpan.FromDays(daysOnline);
            Cup.RefreshState();
            // With 0 days it is still Friday and the game has seen the round open. With 6 it is
            // Thursday, and all it knows is the countdown.
            game.WaitFor(() => Cup.State == (daysOnline == 0 ? SocialEventState.Opening : SocialEventState.PreOpenCountDown));
        }
        // Now it is Saturday or Friday, so the round runs in either case.
        clock.Now += TimeSpan.FromDays(1);
        using (var offline = GameHost.StartOnMap(folder))
        {
            offline.Skip(TimeSpan.FromDays(1));
            var spin = new WinController(SlotMachineSettings.Default, SlotMachineSettings.Default.CreateReels());
            // Tries one position of the first reel after another until the result holds exactly
            // one Defense symbol. That is the single shield expected at the end.
            for (int place = 0; spin.CountCollected(Symbols.Defense) != 1; place++)
                spin.SearchWinSymbols([place, 0, 0]);
            // Counts the spin without playing it, and the save below hands the count to the online
            // game.
            MachineStatistics.Instance.SymbolCounters.ForEach(counter => counter.CountSpin(spin));
            StorageController.Instance.SaveAll();
            var machine = offline.Choose("Booth").Window("SlotMachinePopup")!;
            // Offline, the game cannot know whether another member has entered, so the machine
            // must not promise that shields count.
            Assert.DoesNotContain(machine.GetAllInChildren<KitIcon>(), static icon => icon.IsActiveInTree && icon.Picture == App.Art.Get(Cup.Icon));
        }
        // The order decides the result: an entry made before the player is back online lets the
        // shield count, one made after the server is up to date comes too late.
        if (isEntered)
            EnterByFriend();
        using var online = StartOnline(folder).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        if (!isEntered)
            EnterByFriend();
        online.WaitFor(() => Cup.IsEnrolled);
        Assert.Equal(expected, Cup.Counter.TakenCount() + Cup.Counter.PendingCount);
    }

    [Fact]
    public void Shields_collected_offline_do_not_count_in_the_next_round()
    {
        using (var game = Start())
        {
            EnterByFriend();
            GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
            game.WaitFor(() => Cup.IsEnrolled);
        }
        using (GameHost.StartOnMap(folder))
        {
            // Collected without a server, so these 5 shields exist only in the save.
            Cup.Counter.Add(5);
            StorageController.Instance.SaveAll();
        }
        clock.Now += TimeSpan.FromDays(7);
        // The clan needs an entry in the new round as well. Otherwise, nothing would be collected
        // and the zero below would prove little.
        EnterByFriend();
        using var online = StartOnline(folder).WaitFor(() => Cup.IsCollecting);
        Assert.Equal(0, Cup.Counter.TakenCount() + Cup.Counter.PendingCount);
    }

    /// <summary>
    /// Places count from zero: place 4, the fifth, still brings prizes to three members, while
    /// place 5 brings none.
    /// </summary>
    [Theory, InlineData(4, 3), InlineData(5, 0)]
    public void The_best_members_of_a_clan_see_a_prize_only_if_the_clan_reached_a_prize_place(int place, int prizes)
    {
        using var game = Start();
        GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        PlayUntilResult(game);
        // An answer still on its way could overwrite the place that is set below.
        game.WaitForResponses();
        // From here on, the game does not learn the clan's real place.
        UseServer(new ResponseLosingConnection { Loses = "social.remotetrigger" });
        StorageController.Part<TournamentData>().clan.rank = Cup.SeenRank = place;
        Cup.OpenWindow();
        game.Step(1);
        // With more than three rows, the count also shows that members further down get no prize.
        game.Choose("event.Members").WaitFor(() => Rows.Count > 3);
        Assert.Equal(prizes, Rows.Count(row => row.GetAllInChildren<PackIcon>().Count > 0));
    }

    [Fact]
    public void A_prize_that_waits_is_not_lost_if_an_older_database_is_restored_after_the_player_got_another_gift()
    {
        byte[] older = [];
        using (var game = Start())
        {
            EnterByFriend();
            GameServer.Instance.PostJoinOrLeftClan(Clan, join: true);
            game.WaitFor(() => Cup.IsEnrolled);
            PlayUntilResult(game);
        }
        // The copy is taken while the prize still waits, before the player gets the coins below.
        Restart(() => older = File.ReadAllBytes(DatabaseFile));
        using (var game = StartOnline(folder))
        {
            var messages = AskAsFriend("social.postclanchatmsg", $$"""{"clantag":"{{Clan}}","msgtype":1}""")["arrclanchatmsg"]!.AsArray();
            int coins = GameHost.Owned(SoftCurrencyType.Coins);
            // Answers the friend's message, which is identified by its timestamp. The server pays
            // coins for it, and the restored database will know nothing of that gift.
            GameServer.Instance.PostClanSendLife("", (string)messages[^1]!["timestamp"]!, Clan);
            game.WaitFor(() => GameHost.Owned(SoftCurrencyType.Coins) > coins);
        }
        // From here on the player's save is newer than the server's database, and the claim must
        // be accepted all the same.
        Restart(() => File.WriteAllBytes(DatabaseFile, older));
        using var online = StartOnline(folder);
        var claim = Cup.Claim();
        online.WaitFor(() => claim.IsDone);
        Assert.True(claim.Result!.tagbool);
    }

    [Fact]
    public void The_standings_close_when_the_clan_removes_the_player_and_never_say_that_nobody_takes_part()
    {
        using var game = Start();
        // The friend founds a clan of their own here, and can therefore remove the player from it
        // later.
        string clan = (string)AskAsFriend("social.clancreate", """{"claninfo":{"name":"Moles"}}""")["clantag"]!;
        AskAsFriend("social.remotetrigger", $$"""{"triggertype":{{(int)RemoteTriggerType.EnrollClanTour}}}""");
        GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.OpenWindow();
        game.WaitFor(() => App.Root.GetAllInChildren<UIGlobalRankClanItem>().Count > 3);
        AskAsFriend("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{AppUtils.GetUserTag()}}","join":false}""");
        // The assertion is part of the condition, so it runs at each check while the window is
        // still closing. A check afterwards would miss a text that shows only briefly.
        game.WaitFor(() =>
        {
            Assert.DoesNotContain(App.Root.GetAllInChildren<Label>(), static label => label.IsActiveInTree && label.Text == Language.Get("Ranks.Empty"));
            return !game.IsOpen("EventClanTournamentPopup");
        });
        Assert.Empty(game.Errors);
    }

    // Another player joins the clan and enters it.
    void EnterByFriend()
    {
        AskAsFriend("social.clanjoinleft", $$"""{"clantag":"{{Clan}}","join":true}""");
        AskAsFriend("social.remotetrigger", $$"""{"triggertype":{{(int)RemoteTriggerType.EnrollClanTour}}}""");
    }

    /// <summary>
    /// Needs an enrolled player. The shields must reach the server before the clock passes the end
    /// of the round, or there might be no result to wait for.
    /// </summary>
    void PlayUntilResult(GameHost game)
    {
        Cup.Counter.Add(9);
        Cup.Collect();
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        clock.Now += TimeSpan.FromDays(4);
        Cup.RefreshState();
        game.WaitFor(() => Cup.HasResult);
    }

    /// <summary>
    /// Logs in under the same name at each call, so separate requests act for one player. Blocks
    /// until the answer is there and returns only its data.
    /// </summary>
    JsonNode AskAsFriend(string path, string body) => Post(path, body, LogIn("friend").Result.Session).Result["data"]!;

    // Starts on a Friday, when the clan tournament runs.
    GameHost Start()
    {
        // Set before the game starts, so that its first contact with the server already falls into
        // the round.
        clock.Now = new(2030, 5, 10, 9, 0, 0, TimeSpan.Zero);
        var game = StartOnline(folder);
        StorageController.Progress.Level = StorageController.Progress.HighestLevel = 30;
        StorageController.Progress.HeldBack.Clear();
        // The season pass's invitation would cover the icons.
        StorageController.Part<VintoPassData>().IsStartShown = true;
        return game.WaitFor(() => Cup.IsRunning);
    }
}
