/*
 * Tests the tournaments from joining to the prize, against a server and with a clock that the
 * tests move. Start brings the game online on a Monday while the star tournament runs. A test then
 * enrols, adds stars to the counter, collects them and calls End, which moves the clock past the
 * round and waits for the result. Answers come asynchronously, so a step that depends on the
 * server is followed by WaitFor. The connection can be cut, or hold or lose responses, and
 * PlayElsewhere changes the server's state without telling the game.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class TournamentTests : OnlineGameTest
{
    /// <summary>
    /// The tests count their days from here. The star round runs on this day, is over by day 4,
    /// when the clans' tournament runs, and begins anew on day 7.
    /// </summary>
    static readonly DateTimeOffset monday = new(2030, 5, 6, 9, 0, 0, TimeSpan.Zero);

    /// <summary>
    /// Asks the controller at each use, so that after a restart it leads to the tournament of the
    /// running game.
    /// </summary>
    static Tournament Cup => TournamentsController.Instance.Star;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so a cut or a held response does
    /// not carry over to the next one.
    /// </summary>
    readonly ResponseLosingConnection connection = new();

    [Fact]
    public void A_player_can_join_the_tournament_collect_stars_and_take_the_prize()
    {
        using var game = Start();
        // Places count from 0, so this looks at the first fifty and expects ten with a prize.
        Assert.Equal(10, Enumerable.Range(0, 50).Count(place => Cup.PrizeOf(place) != null));
        game.Choose("HUD.Icon.StarTour").Choose("Go").Choose("UserInput.Later").WaitFor(() => Cup.IsEnrolled).Step(1);
        UIMainController.Instance.CloseAllWindowByEscape();

        // The first stars bring a gift.
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        Cup.Counter.Add(5000);
        game.WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        Assert.True(GameHost.Owned(SoftCurrencyType.Carrot) > carrots);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.WaitFor(() => Cup.Rank == 0);

        clock.Now += TimeSpan.FromDays(6);
        // The game learns of the new day through this save, without a call to RefreshState.
        StorageController.Instance.SaveAll();
        game.WaitFor(() => Cup.HasResult);
        // Read again, so that the carrots of the first gift are not counted as part of the prize.
        carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        // Opened without a tap, because a letter that has arrived meanwhile may cover the icon.
        Cup.OpenWindow();
        game.WaitFor(() => game.Find("Take") != null).Step(1);
        game.Choose("Take").WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        Assert.Equal(carrots + Prize, GameHost.Owned(SoftCurrencyType.Carrot));
        Assert.False(Cup.HasResult || Cup.IsEnrolled);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Stars pass through two stages: Add makes them pending, and Collect turns them into taken
    /// ones, which are what the machine shows. The loop plays two rounds to prove that the second
    /// starts at zero.
    /// </summary>
    [Fact]
    public void The_machine_shows_everything_that_the_player_has_collected_in_this_round()
    {
        using var game = Start();
        game.Choose("Booth");
        foreach (int week in new[] { 0, 1 })
        {
            clock.Now = monday.AddDays(7 * week);
            Cup.RefreshState();
            game.WaitFor(() => Cup.IsRunning);
            Cup.Enrol();
            game.WaitFor(() => Cup.IsEnrolled);
            Assert.Equal((0, 0), (Cup.Counter.TakenCount(), Cup.Counter.PendingCount));
            Cup.Counter.Add(5);
            Cup.Collect();
            Assert.Equal(5, Cup.Counter.TakenCount());
            // The player does not return to the map before the round ends.
            Cup.Counter.Add(3);
            StorageController.Instance.SaveAll();

            // The player continues with a save of an older build, which does not contain when they joined.
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            // The default value stands in the save as if the field had never been written. Until
            // the server tells the start again, the count is 0.
            StorageController.Part<TournamentData>().star.start = new TournamentData.Part().start;
            Assert.Equal(0, Cup.Counter.TakenCount());
            Cup.RefreshState();
            game.WaitFor(() => Cup.Counter.TakenCount() == 5);
            End(game);
            Cup.Claim();
            // The result has to be gone before the loop enrols for the next round.
            game.WaitFor(() => !Cup.HasResult);
        }
    }

    [Fact]
    public void The_machine_counts_from_zero_in_each_round_even_if_the_server_does_not_tell_what_the_player_had_before()
    {
        using var game = Start();
        // Replaces the connection after the login, so only the requests of the rounds get the
        // changed answers.
        UseServer(new OlderServerConnection());
        foreach (int week in new[] { 0, 1 })
        {
            clock.Now = monday.AddDays(7 * week);
            Cup.RefreshState();
            game.WaitFor(() => Cup.IsRunning);
            Cup.Enrol();
            game.WaitFor(() => Cup.IsEnrolled);
            Assert.Equal(0, Cup.Counter.TakenCount());
            Cup.Counter.Add(5);
            Cup.Collect();
            // Waits for outstanding responses as well, because a late one could still change the
            // count after the check.
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).WaitForResponses();
            Assert.Equal(5, Cup.Counter.TakenCount());
            End(game);
            Cup.Claim();
            game.WaitFor(() => !Cup.HasResult);
        }
    }

    /// <summary>
    /// Covers three failures: no connection while joining, a window closed before the answer comes,
    /// and a response lost after the prize was requested. In the last two the prize must be added
    /// once, so the carrots are compared with an exact sum.
    /// </summary>
    [Fact]
    public void After_a_lost_answer_the_player_can_try_again_and_gets_each_prize_exactly_once()
    {
        using var game = Start();
        game.Choose("HUD.Icon.StarTour");
        connection.IsCut = true;
        game.Choose("Go").Choose("UserInput.Later").WaitFor(() => game.IsOpen("LostConnection"));
        connection.IsCut = false;
        game.Choose("Accept").WaitFor(() => Cup.IsEnrolled).Step(1);
        UIMainController.Instance.CloseAllWindowByEscape();
        Win(game);

        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        // The player closes the window before the answer comes.
        var answer = new TaskCompletionSource();
        // Responses to matching requests are held back until the task completes, which gives the
        // test time to close the window in between.
        connection.Holds = ("remotetrigger", answer.Task);
        game.Tap("Take");
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(1);
        // The result stays until the server has answered. Were it dropped at the tap, a failed
        // request would cost the player the prize.
        Assert.True(Cup.HasResult);
        answer.SetResult();
        game.WaitFor(() => !Cup.HasResult);
        game.Step(5);
        Assert.Equal(carrots + Prize, GameHost.Owned(SoftCurrencyType.Carrot));
        UIMainController.Instance.CloseAllWindowByEscape();

        // The next round has a result and a prize of its own, which the player can take in the same window.
        clock.Now = monday.AddDays(7);
        Cup.RefreshState();
        game.WaitFor(() => Cup.IsRunning);
        // Joining counts for one round only, so the player has to enrol again.
        Assert.False(Cup.IsEnrolled);
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Win(game);
        carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        // Unlike a cut, the request goes out and only its response is missing. Asking again must
        // not pay a second time.
        connection.Loses = "remotetrigger";
        game.Choose("Take").WaitFor(() => game.IsOpen("LostConnection"));
        // A word that matches no request ends the losses.
        connection.Loses = "nothing";
        // The prize now arrives by itself, so the map no longer offers it.
        game.Choose("Accept").WaitFor(() => !Cup.HasResult);
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(5);
        Assert.Equal(carrots + Prize, GameHost.Owned(SoftCurrencyType.Carrot));
    }

    /// <summary>
    /// The game still shows the old result while the same player, elsewhere, has taken the prize
    /// and joined the next round. Taking it here must move the game on to the new round, with the
    /// prize added once.
    /// </summary>
    [Fact]
    public void A_prize_taken_on_another_computer_cannot_be_taken_again_and_the_next_round_starts_fresh()
    {
        using var game = Start();
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Win(game);
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        clock.Now = monday.AddDays(7);
        foreach (var trigger in (RemoteTriggerType[])[RemoteTriggerType.ClaimStarTour, RemoteTriggerType.EnrollStarTour])
            PlayElsewhere("", "social.remotetrigger", $$"""{"triggertype":{{(int)trigger}}}""");

        game.Choose("Take").WaitFor(() => Cup.IsWaitingForFirst);
        // -1 means that no place has been seen in the new round yet.
        Assert.Equal((-1, carrots + Prize), (Cup.SeenRank, GameHost.Owned(SoftCurrencyType.Carrot)));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_still_takes_part_after_a_switch_to_a_save_from_before_they_joined()
    {
        using var game = Start();
        // Turning the data into text keeps its present state, whatever the game changes in it
        // afterwards.
        string older = $"{StorageController.Instance.data}";
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled && GameServer.Instance.IsServerUpToDate);
        // Lets the game finish what it asks after the login, so that it has no other reason to ask again.
        game.WaitForResponses();
        // The first response is lost, so the game has to ask again.
        connection.Loses = "remotetrigger";
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>(older));
        // Right after the switch the game knows only the old save. Its enrolment has to come back
        // from the server.
        Assert.False(Cup.IsEnrolled);
        // The loss must have happened before responses are let through again, otherwise the test
        // would not prove that the game repeats its question.
        game.WaitFor(() => connection.HasLost).WaitForResponses();
        connection.Loses = "nothing";
        game.WaitFor(() => Cup.IsEnrolled);
    }

    [Fact]
    public void The_open_standings_show_the_final_place_when_the_round_ends()
    {
        using var game = StartAheadOfRival();
        Cup.OpenWindow();
        // Without an outcome the window shows the running standings, which is the state that has
        // to change while it stays open.
        game.WaitFor(() => game.Find("Outcome") == null && game.IsOpen("EventStarTournamentPopup")).Step(5);
        LetRivalOvertake();
        End(game);
        // The place shown begins at 1, so second place reads 2 although its rank is 1.
        game.WaitFor(() => game.Find<Label>("Outcome") is { IsActiveInTree: true } outcome && outcome.Text.Contains('2'));
    }

    [Fact]
    public void After_a_look_at_the_standings_the_map_shows_the_same_place()
    {
        using var game = StartAheadOfRival();
        Cup.OpenWindow();
        game.WaitFor(() => Cup.SeenRank == 0);
        LetRivalOvertake();
        // SeenRank has to change while the window is open, before Escape closes it. Only then does
        // the last line test that the map takes over what the player saw.
        game.WaitFor(() => Cup.SeenRank == 1).Step(1).Press(Key.Escape);
        game.WaitFor(() => Cup.Rank == 1);
    }

    [Fact]
    public void The_map_shows_within_minutes_that_another_player_is_ahead()
    {
        using var game = StartAheadOfRival();
        // Lets earlier requests finish first, so that the new place cannot arrive with one of
        // their responses.
        game.WaitForResponses();
        LetRivalOvertake();
        // No window is opened and no refresh is called, so the game has to ask for the standings
        // by itself as time passes.
        game.App.Step(200);
        game.WaitFor(() => Cup.Rank == 1);
    }

    /// <summary>
    /// Claiming as the same player elsewhere leaves this folder's save without the claim, just as a
    /// power loss would. The next game therefore starts with a result that the server already
    /// regards as settled.
    /// </summary>
    [Fact]
    public void A_prize_taken_just_before_a_power_loss_is_not_offered_again_at_the_next_start()
    {
        using (var game = Start())
        {
            Cup.Enrol();
            game.WaitFor(() => Cup.IsEnrolled);
            Cup.Counter.Add(5000);
            Cup.Collect();
            game.WaitFor(() => Cup.Rank == 0 && GameServer.Instance.IsServerUpToDate);
            // No window opens by itself at the machine.
            game.Choose("Booth");
            End(game);
            PlayElsewhere("", "social.remotetrigger", $$"""{"triggertype":{{(int)RemoteTriggerType.ClaimStarTour}}}""");
        }
        var answer = new TaskCompletionSource();
        // Holds the server's answer, so that the new game has to get through several visits to the
        // map knowing only its own save.
        var slow = new ResponseLosingConnection { Holds = ("remotetrigger", answer.Task) };
        using var next = GameHost.StartOnMap(folder, prepare: () => UseServer(slow)).WaitFor(() => GameServer.Instance.IsOnline && slow.IsHolding);
        Assert.True(Cup.HasResult);
        // Only one window opens by itself in each visit to the map. The first ones show the prize itself and the player's letters.
        for (int visit = 0; visit < 3; visit++)
        {
            UIMainController.Instance.CloseAllWindowByEscape();
            next.Step(2);
            next.VisitMachine().Step(5);
            Assert.False(next.IsOpen("EventStarTournamentPopup"));
        }
        answer.SetResult();
        next.WaitFor(() => !Cup.HasResult);
    }

    [Fact]
    public void The_introduction_window_stops_offering_to_join_when_the_round_ends()
    {
        using var game = Start();
        game.Choose("HUD.Icon.StarTour");
        Assert.Equal("event.Attend", game.Find<KitButton>("Go").Word.Key);
        // The round is over by day 4. The player has not joined, so there is no result to wait
        // for, only the button's text.
        clock.Now = monday.AddDays(4);
        Cup.RefreshState();
        game.WaitFor(() => game.Find<KitButton>("Go").Word.Key == "Button.OK");
    }

    [Fact]
    public void The_welcome_waits_if_the_player_goes_back_to_the_machine_while_their_first_stars_fly()
    {
        using var game = Start();
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.Counter.Add(5);
        // Waits until the stars are in flight, because the welcome is due once they land. Going to
        // the machine at this moment is the case under test.
        game.WaitFor(() => UIGameWindow.Instance!.IsFilling);
        game.Choose("Booth").Step(8);
        // Eight steps later the machine is still the only window above the game's own. The welcome
        // appears after Escape has led back to the map.
        Assert.Equal("SlotMachinePopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        game.Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("EventPreWarmPopup"));
    }

    [Fact]
    public void The_welcome_gift_of_a_round_that_is_over_is_given_without_a_window()
    {
        using var game = Start();
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        // At the machine no window opens by itself, so the welcome gift is still outstanding when
        // the round ends.
        game.Choose("Booth");
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        Cup.Counter.Add(5);
        StorageController.Instance.SaveAll();
        // The five stars have to reach the server before the clock moves on, so that they belong
        // to this round.
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        End(game);
        game.Press(Key.Escape);
        // Back on the map the pending stars are taken in, and the gift of 5 carrots comes with
        // them.
        game.WaitFor(() => Cup.Counter.PendingCount == 0);
        game.Step(4);
        Assert.False(game.IsOpen("EventPreWarmPopup") || game.IsOpen("OpenGiftBoxPopup"));
        Assert.Equal(carrots + 5, GameHost.Owned(SoftCurrencyType.Carrot));
    }

    /// <summary>
    /// 5000 stars bring first place and 1 star does not. Both cases go through the same loss of
    /// connection, and only the victory may open the window afterwards.
    /// </summary>
    [Theory, InlineData(5000, true), InlineData(1, false)]
    public void The_result_opens_by_itself_once_after_a_victory_and_never_after_a_defeat(int stars, bool wins)
    {
        using var game = Start();
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.Counter.Add(stars);
        Cup.Collect();
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UIMainController.Instance.CloseAllWindowByEscape();
        End(game);
        var icon = App.Root.GetAllInChildren<MapIcon>().Find(icon => icon.Name == "HUD.Icon.StarTour")!;
        // A victory marks the icon with one present, and a defeat with one piece of news instead.
        Assert.Equal((wins, wins ? (1, 0) : (0, 1)), (Cup.Rank == 0, (icon.PresentCount(), icon.NewsCount())));

        // Without the server there is no result to show. The connection breaks while the player is at the machine, where no window opens by itself.
        game.Choose("Booth");
        connection.IsCut = true;
        // Saving makes the game contact the server, which is how it notices the cut.
        StorageController.Instance.SaveAll();
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        game.Press(Key.Escape).Step(4);
        Assert.False(game.IsOpen("EventStarTournamentPopup"));
        connection.IsCut = false;
        if (wins)
        {
            game.WaitFor(() => game.IsOpen("EventStarTournamentPopup")).Step(5).Press(Key.Escape).Step(1);
            // A second return to the map shows that the result does not open again.
            game.VisitMachine();
        }
        game.Step(5);
        Assert.False(game.IsOpen("EventStarTournamentPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_result_without_a_prize_disappears_once_the_player_has_closed_it()
    {
        string[] icons = ["HUD.Icon.StarTour", "HUD.Icon.ClanTour"];
        using var game = Start();
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.Counter.Add(1);
        Cup.Collect();
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UIMainController.Instance.CloseAllWindowByEscape();
        End(game);
        // The clans' tournament has begun meanwhile. The map shows both.
        game.WaitFor(() => TournamentsController.Instance.Clan.IsRunning).Step(1);
        Assert.All(icons, icon => Assert.NotNull(game.Find(icon)));
        Cup.OpenWindow();
        // Take becomes active here even though no prize was won. The test closes the window with
        // Escape instead, which has to be enough to end the matter.
        game.WaitFor(() => game.Find("Take") is { IsActiveInTree: true }).Step(1).Press(Key.Escape);
        game.WaitFor(() => game.Find(icons[0]) == null);
        // Only the finished tournament may leave the map. The clans' one is still running.
        Assert.NotNull(game.Find(icons[1]));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_founder_of_a_clan_can_enrol_it_in_the_clan_tournament()
    {
        using var game = Start();
        var clan = GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles", badge = "1_2_3" });
        game.WaitFor(() => clan.IsDone);
        var enrolment = GameServer.Instance.CommonRemoteTrigger(RemoteTriggerType.EnrollClanTour);
        game.WaitFor(() => enrolment.IsDone);
        // The pattern also fails if the answer carries no data, so a refusal without details
        // cannot pass.
        Assert.True(enrolment.Answer!.data is { tagint: > SocialEventState.None });
    }

    [Fact]
    public void A_clan_that_has_grown_can_be_entered_once_the_server_answers_again()
    {
        using var game = Start();
        var founding = GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles", badge = "1_2_3" });
        game.WaitFor(() => founding.IsDone);
        // Meanwhile, simulated players have joined the clan.
        clock.Now = monday.AddDays(4);
        var clans = TournamentsController.Instance.Clan;
        clans.RefreshState();
        game.WaitFor(() => clans.IsRunning);
        UIMainController.Instance.CloseAllWindowByEscape();
        clans.OpenWindow();
        game.Step(1);
        connection.IsCut = true;
        // The game does not know the new members yet.
        OwnProfile.Instance.Clan!.member = 1;
        game.Choose("Go").WaitFor(() => UIMainController.Instance.GetAllActiveWindowNameId() != "EventClanPreWarmPopup|GameUI");
        Assert.True(game.IsOpen("LostConnection"));
        connection.IsCut = false;
        // The second attempt receives the grown number and goes on to the question that can be put
        // off, and then to the enrolment.
        game.Choose("Accept").WaitFor(() => game.IsOpen("UserInput")).Choose("UserInput.Later").WaitFor(() => clans.IsEnrolled);
    }

    // Simulated players join a clan of a few friends until it is large enough for the tournament.
    [Theory, InlineData(0), InlineData(2), InlineData(3)]
    public void A_small_clan_soon_has_enough_members_for_the_tournament(int friends)
    {
        using var game = Start();
        var founding = GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles", badge = "1_2_3" });
        game.WaitFor(() => founding.IsDone);
        string clan = founding.Result!.clantag;
        // Each friend logs in under a name of their own and so counts as a separate member. With 3
        // friends the clan has 4 players before any simulated ones join.
        for (int i = 0; i < friends; i++)
            PlayElsewhere($"friend {i}", "social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""");
        clock.Now += TimeSpan.FromHours(5);
        var members = GameServer.Instance.RequestClanMemberList(clan);
        var info = GameServer.Instance.RequestClanInfo(clan);
        game.WaitFor(() => members.IsDone && info.IsDone);
        // The founder and the friends are included. Filling up has to stop at the minimum or one
        // above it, however many friends there were.
        Assert.InRange(members.Result!.arrfriendinfo.Count, TournamentsController.MinClanMembers, TournamentsController.MinClanMembers + 1);
        Assert.True(TournamentsController.IsClanMeetEnrollRequirement);
    }

    /// <summary>
    /// Read from the gift pack, so the tests follow a change of the prize. A pack without carrots
    /// would fail here.
    /// </summary>
    static int Prize => GiftPack.Of("StarTourReward_Purple").gifts.Find(gift => gift.Goods == Goods.Carrots)!.Count;

    /// <summary>
    /// The clock is set before the game starts, and the connection in its prepare step, so the
    /// login already uses both. On return the player is online at level 30 and the round is
    /// running, but the player has not joined it.
    /// </summary>
    GameHost Start()
    {
        clock.Now = monday;
        var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsOnline);
        StorageController.Progress.Level = StorageController.Progress.HighestLevel = 30;
        StorageController.Progress.HeldBack.Clear();
        // The season pass's invitation would cover the icons if the server is slow.
        StorageController.Part<VintoPassData>().IsStartShown = true;
        return game.WaitFor(() => Cup.IsRunning);
    }

    // Sends a request from another computer: as the same player if the name is empty, else as another one.
    void PlayElsewhere(string playerName, string path, string body) =>
        Post(path, body, (playerName == "" ? LogInHere() : LogIn(playerName).Result).Session).Wait();

    /// <summary>Ends the round with the player in first place, and opens the result.</summary>
    void Win(GameHost game)
    {
        // The player must be enrolled already. The clock is six days further on afterwards, so
        // tests set the next round's date from monday and not from the present time.
        Cup.Counter.Add(5000);
        Cup.Collect();
        game.WaitFor(() => Cup.Rank == 0);
        End(game);
        Cup.OpenWindow();
        // A short celebration comes before the prize can be taken.
        game.WaitFor(() => game.Find("Take") is { IsActiveInTree: true } && App.Root.GetAllInChildren<VictoryCelebration>().Count == 1);
        // The wait above first sees the celebration begin. Waiting only for its absence could
        // succeed before it has started.
        game.WaitFor(() => App.Root.GetAllInChildren<VictoryCelebration>().Count == 0).Step(1);
    }

    /// <summary>
    /// Moves from the present time, so it is called once in a round, which leads from a Monday to
    /// the Sunday after it. It needs an enrolled player, otherwise no result would come.
    /// </summary>
    void End(GameHost game)
    {
        clock.Now += TimeSpan.FromDays(6);
        Cup.RefreshState();
        game.WaitFor(() => Cup.HasResult);
    }

    /// <summary>Starts a game whose player is first in the tournament, in front of a player on another computer.</summary>
    GameHost StartAheadOfRival()
    {
        // The rival joins before the player does. Waiting for rank 0 at the end makes sure that a
        // later rank of 1 is a change the game has noticed.
        var game = Start();
        PlayElsewhere("rival", "social.remotetrigger", """{"triggertype":1}""");
        Cup.Enrol();
        game.WaitFor(() => Cup.IsEnrolled);
        Cup.Counter.Add(5000);
        Cup.Collect();
        return game.WaitFor(() => Cup.Rank == 0);
    }

    /// <summary>
    /// 9000 stars beat the player's 5000. They are written straight into the rival's saved state on
    /// the server, and this game has to find out by itself.
    /// </summary>
    void LetRivalOvertake() => PlayElsewhere("rival", "state.save", """{"state":{"tournamentData":{"star":{"collected":9000}}},"previous":0}""");

    /// <summary>A connection to a server that does not send how much a player had collected before they joined a round.</summary>
    sealed class OlderServerConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        /// <summary>
        /// Renames the field in the text of each response, so the game finds no start in it and has
        /// to manage with its own data. The requests pass unchanged, and the new content is marked
        /// as plain text.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var answer = await base.SendAsync(request, cancellation);
            answer.Content = new StringContent((await answer.Content.ReadAsStringAsync(cancellation)).Replace("\"start\":", "\"unknown\":"));
            return answer;
        }
    }
}
