/*
 * Plays one player's game on several computers against one test server, to check when a newer save
 * is taken over silently and when the player is asked. Each data folder acts as a computer, and
 * copying a folder produces another computer with the same save. A test brings the server and the
 * folders into a certain state, starts or wakes a game, and waits until the game is in sync or
 * shows SavesResolverWindow. A new game has 1000 coins, and each test adds or spends its own
 * amounts, so the final balance tells which save has won. The game's state is reached through
 * statics, so a test with two running games must make the right one current first.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>One player uses several computers, mostly in turn.</summary>
public sealed class TurnsTests : OnlineGameTest
{
    /// <summary>
    /// The first computer goes from 1500 coins to 4500 or 600, so a save with fewer coins must be
    /// taken over as well. The copy still has 1500. If it was played offline, it has 1600, and this
    /// balance must still be there when the question opens.
    /// </summary>
    [Theory]
    [InlineData(3000, false)]
    [InlineData(-900, false)]
    [InlineData(3000, true)]
    public void Progress_from_the_other_computer_is_taken_over_and_a_question_asked_only_if_both_played(int coins, bool playsOnBoth)
    {
        string first = Path.Combine(folder, "first"),
            second;
        using (var game = StartOnline(first))
        {
            GameHost.Game.AddRewardCoins(500);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
        // The copy is taken once the server has the 1500 coins. Both computers therefore start
        // from a common save, and whatever the first one does next is a continuation of it.
        second = CopyAfterKill(first);
        clock.Now += TimeSpan.FromHours(1);
        using (var game = StartOnline(first))
        {
            GameHost.Game.SetCurrency(GameHost.Game.GetCoins() + coins, SoftCurrencyType.Coins);
            StorageController.Instance.SaveAll();
            game.WaitFor(() => CoinsOnServer() == 1500 + coins);
        }
        clock.Now += TimeSpan.FromHours(1);
        if (playsOnBoth)
        {
            // This run has no server, so its 100 coins remain in the second folder and are first
            // compared with the server's copy in the last run.
            using var offline = GameHost.StartOnMap(second);
            GameHost.Game.AddRewardCoins(100);
            offline.Step().Close();
        }
        using var last = GameHost.StartOnMap(second, prepare: () => UseServer());
        // Waiting for either outcome lets a wrong one fail at the assertion, which shows the
        // window and the coins, and not as a wait that doesn't end.
        last.WaitFor(() => GameServer.Instance.IsServerUpToDate || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((playsOnBoth, playsOnBoth ? 1600 : 1500 + coins), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
        Assert.Empty(last.Errors);
    }

    /// <summary>
    /// The win must leave the computer although only one step passes between it and the exit. The
    /// balance goes from 1000 to 1500 on the first computer and to 1570 on the second, and must
    /// then return to the first without a question.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_win_in_the_last_second_before_leaving_reaches_the_other_computer(bool minimises)
    {
        string first = Path.Combine(folder, "first");
        var game = StartOnline(first);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The login is read while the game runs, because the upload is checked after the game has
        // closed. The second folder is copied before the win, so it can get the 500 coins only
        // from the server.
        string player = LoginFields,
            second = CopyAfterKill(first);
        GameHost.Game.AddRewardCoins(500);
        game.Step();
        _ = minimises ? game.Minimise() : game.Close();
        WaitForLastUpload(player, coins: 1500);
        clock.Now += TimeSpan.FromHours(1);
        using (var other = StartOnline(second))
        {
            other.WaitFor(() => GameHost.Game.GetCoins() == 1500);
            GameHost.Game.AddRewardCoins(70);
            other.WaitFor(() => CoinsOnServer() == 1570);
        }
        // A minimised game is still running and must notice the change when it is restored. A
        // closed one has to read its folder again, so it is disposed of before a new host opens
        // the same folder.
        if (minimises)
            game.Idle(TimeSpan.FromHours(1)).Restore();
        else
        {
            game.Dispose();
            game = GameHost.StartOnMap(first, prepare: () => UseServer());
        }
        game.WaitFor(() => GameHost.Game.GetCoins() == 1570 || game.IsOpen("SavesResolverWindow"));
        Assert.False(game.IsOpen("SavesResolverWindow"));
        // The variable may have been given a second host above, which a using declaration wouldn't
        // allow, so the last host is disposed of by hand.
        game.Dispose();
    }

    // The response to the last upload is lost. The connection breaks at once, or after the game has compared its save with the server's copy once more.
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void A_lost_upload_response_leads_to_a_question_only_if_both_computers_were_played(bool comparesAgain, bool playsOnBoth)
    {
        string first = Path.Combine(folder, "first"),
            second;
        var connection = new ResponseLosingConnection();
        using (var game = GameHost.StartOnMap(first, prepare: () => UseServer(connection)))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            second = CopyAfterKill(first);
            // Set only after the first sync and the copy, so the response that gets lost belongs
            // to an upload made from here on. The connection drops it after the server has
            // answered, so the server has the save while the game believes that the upload failed.
            connection.Loses = "state.save";
            GameHost.Game.AddRewardCoins(500);
            // A changed sync value is the sign that the game has gone through another comparison.
            // It is read before waiting, so that the change can't be missed.
            string sync = StorageController.Progress.syncValue;
            game.WaitFor(() => connection.HasLost && (!comparesAgain || StorageController.Progress.syncValue != sync));
            connection.IsCut = true;
            // The connection is already cut, so these coins exist only in the first folder: 1600
            // there, 1500 on the server.
            if (playsOnBoth)
                GameHost.Game.AddRewardCoins(100);
        }
        using (var game = GameHost.StartOnMap(second, prepare: UseSecondComputer))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            // The result also proves that the server kept the upload whose response was lost: 1500
            // - 900 = 600, whereas without it 100 would be left.
            GameHost.Game.TrySpendCoins(900);
            game.WaitFor(() => CoinsOnServer() == 600);
        }
        using var last = GameHost.StartOnMap(first, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance.IsServerUpToDate || last.IsOpen("SavesResolverWindow"));
        // Without further play the first computer accepts 600, since its 1500 are part of what the
        // second one continued. With 100 more coins both have gone on, so the question opens while
        // the local 1600 are still in place.
        Assert.Equal((playsOnBoth, playsOnBoth ? 1600 : 600), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));

        void UseSecondComputer()
        {
            // The device is replaced before the server is set up, so this run has an id of its
            // own, although its folder is a copy of the first one.
            Device.Current = new FakeDevice { Id = "second" };
            UseServer();
        }
    }

    // After a power loss the disk may lack what was written last, but the server has it.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Progress_lost_in_a_power_loss_comes_back_from_the_server_unless_the_player_played_on(bool playsOn)
    {
        string data = Path.Combine(folder, "first"),
            left;
        using (var game = StartOnline(data))
        {
            Win(100);
            Win(200);
            // The copy has 1000 + 100 + 200 = 1300 coins and stands for the disk after the power
            // loss. The next two wins reach the server, which ends with 2000.
            left = CopyAfterKill(data);
            Win(300);
            Win(400);

            void Win(int coins)
            {
                GameHost.Game.AddRewardCoins(coins);
                // Each win is uploaded before the next, so the server's copy is built from
                // separate uploads and the folder copied between them matches one of these states.
                game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            }
        }
        if (playsOn)
        {
            using var offline = GameHost.StartOnMap(left);
            GameHost.Game.AddRewardCoins(50);
            offline.Step().Close();
        }
        using var last = GameHost.StartOnMap(left, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance.IsServerUpToDate || last.IsOpen("SavesResolverWindow"));
        // No question is expected in either case. An untouched old save gives way to the 2000
        // coins. If the player has gone on from 1300 to 1350, that save is kept and the 700 lost
        // coins are given up, because so little play is missing.
        Assert.Equal((false, playsOn ? 1350 : 2000), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    /// <summary>
    /// The reward of 300 is still pending when the save is uploaded, so both the running game and
    /// the newer save could pay it. Exactly 4800 coins must result: 4500 alone means that it was
    /// lost, 5100 that it was paid twice.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_game_left_running_takes_over_progress_from_elsewhere_and_pays_its_rewards_once(bool leavesMachine)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth");
        GameHost.Game.AddPendingReward(Goods.Coins, 300);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        // After so long without a touch, the next touch makes the game look for a newer save.
        game.App.Step(30);
        // While nobody touches the game it must leave its save alone, even though the server has
        // had a newer one for half a minute.
        Assert.Equal(1000, GameHost.Game.GetCoins());
        if (leavesMachine)
            game.Press(Key.Escape);
        else
            game.TapAt(new(-500, 900));
        // The balance exceeds 4500 only when the newer save is in place and the reward has been
        // paid. The two further seconds give a second payment time to show up.
        game.WaitFor(() => GameHost.Game.GetCoins() > 4500 && GameServer.Instance.IsServerUpToDate).Step(2);
        Assert.Equal((4800, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    // The newer save arrives before the HUD exists. A slot machine window made then would be on another layer than the windows that open over it.
    [Fact]
    public void Windows_open_in_front_of_the_slot_machine_after_a_newer_save_arrived_at_startup()
    {
        string first = Path.Combine(folder, "first");
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            UploadFromOtherComputer(4500, goesOn: true);
        }
        // The previous game ended with the server ahead of this folder, so the save is replaced
        // during startup. The 4500 coins are checked before the play button is tapped.
        using var next = StartToPlay(first);
        Assert.Equal(4500, GameHost.Game.GetCoins());
        next.Step(.3f).Tap("Button.Play");
        next.WaitFor(() => UIGameWindow.IsMapVisible).Step(2);
        next.Choose("Booth").Choose("Prizes").Step(1);
        // The tap has to reach the close button of the prize list. If the slot machine's window
        // were in front, the list would remain open and the assertion below would fail.
        next.Tap(PopupPanel.CloseName).Step(1);
        Assert.False(next.IsOpen("PayTablePopup"));
    }

    // The computer has just woken up and has no connection yet when the game starts.
    [Fact]
    public void A_newer_save_that_arrives_while_the_play_button_is_shown_is_there_when_the_player_enters()
    {
        string first = Path.Combine(folder, "first");
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            UploadFromOtherComputer(4500, goesOn: true);
        }
        var connection = new ResponseLosingConnection { IsCut = true };
        // Starts at the title and not on the map, because the save has to arrive while the play
        // button is still waiting to be tapped.
        using var next = GameHost.Start(first, prepare: () => UseServer(connection));
        Terms.Accept();
        next.WaitFor(() => next.Find("Button.Play") != null).Step(1).Tap("GuestBook").Step(1).Tap("Guest").Type("Ma");
        connection.IsCut = false;
        // Three seconds online are enough for the newer save to come in, so an open guest book
        // afterwards shows that the save was held back for it. Only after Escape are the 4500
        // coins expected.
        next.WaitFor(() => GameServer.Instance.IsOnline).Step(3);
        // The guest book stays open while the player writes.
        Assert.True(next.IsOpen("TitleGuestBook"));
        next.Press(Key.Escape);
        next.WaitFor(() => GameHost.Game.GetCoins() == 4500).Step(.5f).Tap("Button.Play");
        next.WaitFor(() => UIGameWindow.IsMapVisible).Step(3);
        Assert.Equal(("GameUI", false), (UIMainController.Instance.GetAllActiveWindowNameId(), StorageController.Instance.WaitForReapply));
    }

    // The second save arrives while the loading window of the first one opens, while its bar fills, or while it closes.
    [Theory, InlineData(.1f), InlineData(.4f), InlineData(.8f)]
    public void The_second_of_two_saves_adopted_in_a_row_takes_effect_and_saving_goes_on(float secondsBetween)
    {
        using var game = GameHost.StartOnMap(folder);
        foreach (int coins in (int[])[500, 700])
        {
            // Each save is a copy made through its text form, so changing its coins doesn't touch
            // the data that the game is using.
            var save = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
            save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
            GameServer.SwitchToSave(save);
            game.Step(secondsBetween);
        }
        // The flag must be cleared after the second switch too. If it stayed set, the wait would
        // not be met, even if the 700 coins had arrived.
        game.StepUntil(() => !StorageController.Instance.WaitForReapply && UIGameWindow.IsMapVisible);
        Assert.Equal(700, GameHost.Game.GetCoins());
    }

    // Both computers have received the gift, because the connection of the first one broke before it could upload its save.
    [Fact]
    public void Two_saves_that_differ_only_by_the_same_gift_on_both_continue_as_one()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The balance is raised by 500 elsewhere and then by 500 here, so both saves have equal
        // coins and the balance can't tell them apart.
        var elsewhere = UploadFromOtherComputer(GameHost.Game.GetCoins() + 500, goesOn: true)!;
        var connection = new ResponseLosingConnection { IsCut = true };
        UseServer(connection);
        GameHost.Game.AddRewardCoins(500);
        // The game must have noticed the broken connection before it is restored, so that it has
        // to connect and compare the saves anew.
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        connection.IsCut = false;
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The local play history must now contain the other save's history. Only then does a later
        // comparison see one save that continues the other, and not two that went separate ways.
        Assert.True(StorageController.Progress.Moments.HasAllOf(elsewhere.Moments));
    }

    /// <summary>
    /// Both computers add 500 to the same 1000 coins while the first is offline. The first then
    /// joins the server's save and spends 900, leaving 600. The second, still at 1500, must
    /// recognise this as its own continuation, even if it never learned that its upload had
    /// arrived.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_same_gift_on_two_computers_causes_no_question_even_if_an_upload_response_is_lost(bool isLost)
    {
        string first = Path.Combine(folder, "first");
        ResponseLosingConnection connection = new(),
            otherConnection = new();
        using var game = GameHost.StartOnMap(first, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
        string second = CopyAfterKill(first);
        connection.IsCut = true;
        GameHost.Game.AddRewardCoins(500);
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        using (var other = GameHost.StartOnMap(second, prepare: () => UseServer(otherConnection)))
        {
            other.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            if (isLost)
                otherConnection.Loses = "state.save";
            GameHost.Game.AddRewardCoins(500);
            other.WaitFor(() => isLost ? otherConnection.HasLost : GameServer.Instance.IsServerUpToDate);
            // Cut before the host is disposed of, so that nothing more gets through from this
            // computer and its folder stays as uncertain as the test needs it.
            otherConnection.IsCut = true;
        }
        // The other host was started later and has taken over the statics, so the first game must
        // be made current before its server state and coins are used.
        game.App.MakeCurrent();
        connection.IsCut = false;
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        GameHost.Game.TrySpendCoins(900);
        game.WaitFor(() => CoinsOnServer() == 600).Step(1);
        using var last = GameHost.StartOnMap(second, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance.IsServerUpToDate || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((false, 600), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    /// <summary>
    /// The running game has seen the gift, but the player takes it elsewhere. The message must
    /// disappear, and the next touch must bring the newer save. A question would mean that the game
    /// had changed its own save, and would leave the coins at 1000.
    /// </summary>
    [Fact]
    public void A_gift_taken_on_another_computer_is_not_taken_again_by_a_game_left_running()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        SendGift();
        game.WaitFor(() => GameServer.Instance.Messages.Count > 0);
        UploadFromOtherComputer(4500, goesOn: true);
        TakeGiftElsewhere();
        // The game asks the server for news every five minutes.
        game.App.Step(300);
        game.WaitFor(() => GameServer.Instance.Messages.Count == 0);
        game.TapAt(new(-500, 900));
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Owned(SoftCurrencyType.Carrot) > 50);
        Assert.Equal(4500, GameHost.Game.GetCoins());
    }

    // The first tap still starts a spin, unless the game already knows that the player has gone on elsewhere.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_returns_to_the_slot_machine_does_not_go_on_with_an_outdated_save(bool isKnown)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth").Step(1);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        game.App.Step(30);
        if (isKnown)
        {
            // The gift's only purpose here is to make the server contact the game, which thereby
            // learns of the newer save before the tap. The spin must then not start from the old
            // save.
            SendGift();
            game.WaitFor(() => GameServer.Instance.Messages.Count > 0);
        }
        game.Tap("Spin");
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 4500);
        // With a warning the tap leads to the 4500 coins. Without one the spin counts as play on
        // this computer too, so the question appears and the local balance stays.
        Assert.Equal(isKnown, GameHost.Game.GetCoins() == 4500);
        game.WaitFor(() => !game.IsOpen("WaitBackground"));
    }

    // Both computers were played at nearly the same time, so the question waits for the map. But the player is away once more before returning there.
    [Fact]
    public void The_save_question_opens_at_the_slot_machine_if_the_player_was_away_meanwhile()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth").Step(1);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        game.Tap("Spin");
        // Window finds the question as soon as it exists, while IsOpen is still false because it
        // waits its turn. The test needs this state before the player goes away.
        game.WaitFor(() => game.Window("SavesResolverWindow") != null);
        Assert.False(game.IsOpen("SavesResolverWindow"));
        game.App.Step(30);
        game.Tap("Spin").Step(1);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    // A notification from the server reminds the game that the player has gone on elsewhere.
    [Fact]
    public void A_player_who_thinks_about_the_save_question_for_long_can_still_answer_it()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        GameHost.Game.AddRewardCoins(500);
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
        // The count is read before the gift is sent, so the wait below can't miss the
        // notification.
        int before = GameServer.Instance.NotificationCount;
        SendGift();
        game.WaitFor(() => GameServer.Instance.NotificationCount != before);
        game.App.Step(30);
        game.TapAt(new(-500, 900)).Step(1);
        // The idle time and the tap would normally start a look for a newer save behind the
        // waiting screen. That screen must not cover the question, or the player couldn't answer.
        Assert.False(game.IsOpen("WaitBackground"));
        // The player nearly chooses the other game.
        game.Tap("SavesResolver.There.Choose").Step(1).Tap("Button.No").Step(1);
        game.Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes").Step(1);
        // Keeping this game leaves 1000 + 500 coins. The refusal just before must not have
        // switched to the 4500.
        Assert.Equal((1500, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
    }

    // The player taps the spin button at once, but the connection is back only half a minute later.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_save_question_opens_at_the_slot_machine_after_the_game_was_minimised_or_the_computer_slept(bool sleeps)
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(Path.Combine(folder, "first"), prepare: () => UseServer(connection));
        game.Choose("Booth").Step(1);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        // Cut before the absence begins, so the game can't find the newer save on return and the
        // spin goes ahead with the old one.
        connection.IsCut = true;
        _ = sleeps ? game.Skip(TimeSpan.FromHours(1)) : game.Minimise().Idle(TimeSpan.FromHours(1)).Restore();
        game.Tap("Spin").Step(30);
        connection.IsCut = false;
        game.WaitFor(() => game.Window("SavesResolverWindow") != null).Step(1);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    /// <summary>
    /// Here the old save is played from a fresh start and not after an absence. The question must
    /// still open over the slot machine once the connection is there, without waiting for a return
    /// to the map.
    /// </summary>
    [Fact]
    public void The_save_question_opens_at_the_slot_machine_if_the_player_started_the_game_before_there_was_a_connection()
    {
        string data = Path.Combine(folder, "first");
        using (var earlier = StartOnline(data))
        {
            earlier.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            UploadFromOtherComputer(4500, goesOn: true);
        }
        var connection = new ResponseLosingConnection { IsCut = true };
        using var game = GameHost.StartOnMap(data, prepare: () => UseServer(connection));
        game.Choose("Booth").Tap("Spin").Step(5);
        connection.IsCut = false;
        game.WaitFor(() => game.Window("SavesResolverWindow") != null).Step(1);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    // The game knows that the player has gone on elsewhere, but the newer save does not arrive.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_returning_player_can_play_on_if_the_newer_save_does_not_arrive(bool isCut)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        var release = new TaskCompletionSource();
        // Only the response with the save itself is held back. The game can still learn that a
        // newer save exists, which is what makes it wait.
        var connection = new ResponseLosingConnection { Holds = ("state.load", release.Task) };
        UseServer(connection);
        UploadFromOtherComputer(4500, goesOn: true);
        game.App.Step(30);
        SendGift();
        game.WaitFor(() => GameServer.Instance.Messages.Count > 0);
        connection.IsCut = isCut;
        if (isCut)
        {
            // Without a tap the game notices the cut only when it next asks for news, so the full
            // five minutes have to pass.
            game.App.Step(300);
            game.WaitFor(() => !GameServer.Instance.IsOnline);
        }
        else
        {
            game.TapAt(new(-500, 900));
            game.WaitFor(() => connection.IsHolding).App.Step(30);
            // After half a minute of waiting the screen offers a button to go on with the local
            // save.
            game.Step(1).Tap("WaitBackground.GoOn").Step(1);
        }
        game.Choose("Booth");
        Assert.True(game.IsOpen("SlotMachinePopup"));
        // Completes the held response, so that the request doesn't stay pending when the test
        // ends.
        release.SetResult();
    }

    /// <summary>
    /// The check is answered only after 25 seconds, and the player doesn't choose to go on
    /// meanwhile. The late answer must still lead to the newer save, so the game may not give up by
    /// itself before then.
    /// </summary>
    [Fact]
    public void A_returning_player_who_waits_for_a_slow_connection_gets_the_newer_save()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        var release = new TaskCompletionSource();
        var connection = new ResponseLosingConnection { Holds = ("state.check", release.Task) };
        UseServer(connection);
        game.App.Step(30);
        game.TapAt(new(-500, 900));
        game.WaitFor(() => connection.IsHolding).App.Step(25);
        release.SetResult();
        game.WaitFor(() => GameHost.Game.GetCoins() == 4500);
    }

    /// <summary>
    /// Neither change affects the coins, so the game has to recognise the name or the rainbow as
    /// play in its own right. A balance of 4500 would mean that the newer save had replaced it
    /// silently.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_chosen_name_or_a_won_rainbow_is_not_lost_to_another_save_without_a_question(bool isName)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        UploadFromOtherComputer(4500, goesOn: true);
        if (isName)
            GameHost.Game.SetUserInput(GameController.UserInputNick, "Maple");
        else
            GameHost.Game.AddPendingReward(Goods.Rainbow, 900).GiveAll();
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 4500);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    /// <summary>
    /// One game runs unattended while the other is played for three days, with 1500, 2000 and 2500
    /// coins. The unattended one saves after each win without any play, which must neither count as
    /// progress nor stop it from adopting the new balance.
    /// </summary>
    [Fact]
    public void Automatic_saves_of_a_game_left_running_cause_no_question_on_another_computer()
    {
        string data = Path.Combine(folder, "first");
        using (var game = StartOnline(data))
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        using var leftOn = StartOnline(CopyAfterKill(data));
        leftOn.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        using var played = StartOnline(data);
        for (int day = 1; day <= 3; day++)
        {
            played.App.MakeCurrent();
            GameHost.Game.AddRewardCoins(500);
            played.WaitFor(() => played.IsOpen("SavesResolverWindow") || CoinsOnServer() == 1000 + 500 * day);
            Assert.False(played.IsOpen("SavesResolverWindow"));
            played.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            leftOn.App.MakeCurrent();
            StorageController.Instance.SaveAll();
            leftOn.WaitFor(() => GameServer.Instance.IsServerUpToDate && GameHost.Game.GetCoins() == 1000 + 500 * day);
        }
    }

    /// <summary>
    /// The original goes on to 51,000 coins while the copy stays at 1000, or reaches 1100 if
    /// played. The copy connects first and so has the chance to overwrite the server. The original
    /// must still have its 51,000 afterwards.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Progress_made_after_copying_the_data_folder_is_not_lost_to_the_copy(bool playsThere)
    {
        string data = Path.Combine(folder, "first"),
            copy;
        using (var game = StartOnline(data))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            copy = CopyAfterKill(data);
            GameHost.Game.AddRewardCoins(50_000);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
        if (playsThere)
        {
            using var offline = GameHost.StartOnMap(copy);
            GameHost.Game.AddRewardCoins(100);
            offline.Step(60).Close();
        }
        foreach (string computer in (string[])[copy, data])
        {
            using var game = GameHost.StartOnMap(computer, prepare: () => UseServer());
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate || game.IsOpen("SavesResolverWindow"));
            // A copy that was played may end with a question or with another balance, so only the
            // original is checked in that case.
            if (computer == data || !playsThere)
                Assert.Equal(51_000, GameHost.Game.GetCoins());
        }
    }

    /// <summary>
    /// The copy uploads 6000 coins on exit without having seen the server's save, and the original
    /// reaches 6500 offline. Neither continues the other, so the original must ask.
    /// </summary>
    [Fact]
    public void Progress_on_a_copied_data_folder_is_not_lost_if_the_player_quits_before_the_saves_are_compared()
    {
        string data = Path.Combine(folder, "first");
        using (var game = StartOnline(data))
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Restart(DeleteDatabase);
        // The task is never completed, so the game can't finish loading the server's save and is
        // closed while the comparison is still outstanding.
        var connection = new ResponseLosingConnection { Holds = ("state.load", new TaskCompletionSource().Task) };
        using (var game = GameHost.StartOnMap(CopyAfterKill(data), prepare: () => UseServer(connection)))
        {
            game.WaitFor(() => connection.IsHolding);
            GameHost.Game.AddRewardCoins(5000);
            string player = LoginFields;
            game.Close();
            WaitForLastUpload(player, coins: 6000);
        }
        using (GameHost.StartOnMap(data))
            GameHost.Game.AddRewardCoins(5500);
        using var again = GameHost.StartOnMap(data, prepare: () => UseServer());
        again.WaitFor(() => again.IsOpen("SavesResolverWindow") || GameServer.Instance.IsServerUpToDate);
        Assert.True(again.IsOpen("SavesResolverWindow"));
    }

    /// <summary>
    /// The first computer goes from 1100 to 1200 coins offline while the third puts its 1500 on the
    /// server. Once the player has chosen the 1200, the second and the third must follow without a
    /// question, and the 1500 must not come back.
    /// </summary>
    [Fact]
    public void A_save_that_the_player_gave_up_does_not_return_from_a_third_computer()
    {
        string first = Path.Combine(folder, "first"),
            second,
            third;
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            third = CopyAfterKill(first);
            GameHost.Game.AddRewardCoins(100);
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            second = CopyAfterKill(first);
        }
        using (var offline = GameHost.StartOnMap(third))
        {
            // Level 5 and 1500 coins stand against 1100 on the server, so this save can take the
            // server's place in the next run, which waits for the sync and answers no question.
            StorageController.Progress.HighestLevel = 5;
            GameHost.Game.AddRewardCoins(500);
            offline.Step(1);
        }
        using (var game = StartOnline(third))
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
        using (var offline = GameHost.StartOnMap(first))
        {
            GameHost.Game.AddRewardCoins(100);
            offline.Step(1);
        }
        foreach (string computer in (string[])[first, second, third])
        {
            using var game = GameHost.StartOnMap(computer, prepare: () => UseServer());
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate || game.IsOpen("SavesResolverWindow"));
            // The order of the computers matters: the first has to settle the question before the
            // others connect. Its own 1200 coins are still in place while the question is open.
            Assert.Equal((computer == first, 1200), (game.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
            if (computer != first)
                continue;
            game.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
        }
    }

    /// <summary>
    /// Waits until the server has what a game has uploaded when it ended. The game itself waits only a second, and its <see cref="Host.Dispose"/> cancels the
    /// upload.
    /// </summary>
    void WaitForLastUpload(string player, int coins) => Assert.True(SpinWait.SpinUntil(() => CoinsOnServer(player) == coins, TimeSpan.FromMinutes(1)));

    /// <summary>
    /// Accepts the message with index 1 directly on the server, in a login of its own. The running
    /// game isn't involved and still lists the gift until it next asks for news. The call blocks
    /// until the server has answered, so the gift is taken before the test goes on.
    /// </summary>
    void TakeGiftElsewhere() => Post("mails.acceptlifeorliferequest", """{"mailindex":[1],"incominglife":true}""", LogInHere().Session).Wait();
}
