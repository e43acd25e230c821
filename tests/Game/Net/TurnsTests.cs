using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>Somebody plays on several computers, mostly in turn.</summary>
public sealed class TurnsTests : OnlineGameTest
{
    [Theory]
    [InlineData(3000, false)]
    [InlineData(-900, false)]
    [InlineData(3000, true)]
    public void He_goes_on_where_he_has_left_off_and_is_asked_only_if_he_has_played_on_both(int coins, bool playsOnBoth)
    {
        string first = Path.Combine(folder, "first"), second;
        using (var game = StartOnline(first))
        {
            GameHost.Game.AddRewardCoins(500);
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
        }
        second = LeftIn(first);
        clock.Now += TimeSpan.FromHours(1);
        using (var game = StartOnline(first))
        {
            GameHost.Game.SetCurrency(GameHost.Game.GetCoins() + coins, SoftCurrencyType.Coins);
            StorageController.Instance!.SaveAll();
            game.WaitFor(() => CoinsOnServer() == 1500 + coins);
        }
        clock.Now += TimeSpan.FromHours(1);
        if (playsOnBoth)
        {
            using var offline = GameHost.StartOnMap(second);
            GameHost.Game.AddRewardCoins(100);
            offline.Step().Close();
        }
        using var last = GameHost.StartOnMap(second, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance!.KnowsAll || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((playsOnBoth, playsOnBoth ? 1600 : 1500 + coins), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
        Assert.Empty(last.Errors);
    }

    // The last answer is lost, and perhaps the line only after the game has looked what the server has.
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Who_never_heard_that_the_server_has_his_game_is_asked_only_if_he_has_played_on_both(bool looksAgain, bool playsOnBoth)
    {
        string first = Path.Combine(folder, "first"), second;
        var line = new LineThatLosesAnswers();
        using (var game = GameHost.StartOnMap(first, prepare: () => UseServer(line)))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
            second = LeftIn(first);
            line.Loses = "state.save";
            GameHost.Game.AddRewardCoins(500);
            string sync = StorageController.Progress.syncValue;
            game.WaitFor(() => line.HasLost && (!looksAgain || StorageController.Progress.syncValue != sync));
            line.IsCut = true;
            if (playsOnBoth) GameHost.Game.AddRewardCoins(100);
        }
        using (var game = GameHost.StartOnMap(second, prepare: () =>
        {
            Device.Current = new FakeDevice { Id = "second" };
            UseServer();
        }))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            GameHost.Game.TrySpendCoins(900);
            game.WaitFor(() => CoinsOnServer() == 600);
        }
        using var last = GameHost.StartOnMap(first, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance!.KnowsAll || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((playsOnBoth, playsOnBoth ? 1600 : 600), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    // What a computer has written lately is not on its disk yet, but the server has it.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_loses_his_last_moments_in_a_power_cut_has_them_back_without_a_question_unless_he_has_played_on(bool playsOn)
    {
        string data = Path.Combine(folder, "first"), left;
        using (var game = StartOnline(data))
        {
            Win(100);
            Win(200);
            left = LeftIn(data);
            Win(300);
            Win(400);

            void Win(int coins)
            {
                GameHost.Game.AddRewardCoins(coins);
                game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
            }
        }
        if (playsOn)
        {
            using var offline = GameHost.StartOnMap(left);
            GameHost.Game.AddRewardCoins(50);
            offline.Step().Close();
        }
        using var last = GameHost.StartOnMap(left, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance!.KnowsAll || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((false, playsOn ? 1350 : 2000), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_game_that_was_left_running_goes_on_from_there_too_and_gives_what_it_owes_once(bool leavesMachine)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth");
        GameHost.Game.Owe(Goods.Coins, 300);
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SaveElsewhere(4500, goesOn: true);
        // He comes back, and touches something.
        game.App.Step(30);
        Assert.Equal(1000, GameHost.Game.GetCoins());
        if (leavesMachine) game.Press(Key.Escape);
        else game.TapAt(new(-500, 900));
        game.WaitFor(() => GameHost.Game.GetCoins() > 4500 && GameServer.Instance!.KnowsAll).Step(2);
        Assert.Equal((4800, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    // The newer one comes while the game starts, before there is anything for windows to lie on.
    [Fact]
    public void Who_comes_with_a_newer_game_of_his_sees_what_opens_at_the_machine()
    {
        string first = Path.Combine(folder, "first");
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
            SaveElsewhere(4500, goesOn: true);
        }
        using var next = StartToPlay(first);
        Assert.Equal(4500, GameHost.Game.GetCoins());
        next.Step(.3f).Tap("Button.Play");
        next.WaitFor(() => UIGameWindow.IsWatched).Step(2);
        next.Choose("Booth").Choose("Prizes").Step(1);
        next.Tap(PopupPanel.CloseName).Step(1);
        Assert.False(next.IsOpen("PayTablePopup"));
    }

    [Fact]
    public void Two_games_that_come_one_after_the_other_leave_him_with_one_that_is_saved()
    {
        using var game = GameHost.StartOnMap(folder);
        foreach (int coins in (int[])[500, 700])
        {
            var save = FieldJson.Read<SaveUserData>($"{StorageController.Instance!.data}");
            save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
            GameServer.Adopt(save);
            // The map stands already, but the loading window has yet to go.
            game.WaitFor(() => !StorageController.Instance!.WaitForReapply);
            Assert.Equal(coins, GameHost.Game.GetCoins());
        }
    }

    // It has come to both computers, as the line of the first broke before it could tell.
    [Fact]
    public void Two_games_with_the_same_gift_go_on_as_one_also_for_a_third_computer()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        var elsewhere = SaveElsewhere(GameHost.Game.GetCoins() + 500, goesOn: true)!;
        var line = new LineThatLosesAnswers { IsCut = true };
        UseServer(line);
        GameHost.Game.AddRewardCoins(500);
        game.WaitFor(() => !GameServer.Instance!.IsOnline);
        line.IsCut = false;
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        Assert.True(StorageController.Progress.Moments.HasAllOf(elsewhere.Moments));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_had_the_same_gift_on_both_goes_on_though_one_never_heard_that_the_server_has_its_game(bool isLost)
    {
        string first = Path.Combine(folder, "first");
        LineThatLosesAnswers line = new(), otherLine = new();
        using var game = GameHost.StartOnMap(first, prepare: () => UseServer(line));
        game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
        string second = LeftIn(first);
        line.IsCut = true;
        GameHost.Game.AddRewardCoins(500);
        game.WaitFor(() => !GameServer.Instance!.IsOnline);
        using (var other = GameHost.StartOnMap(second, prepare: () => UseServer(otherLine)))
        {
            other.WaitFor(() => GameServer.Instance!.KnowsAll);
            if (isLost) otherLine.Loses = "state.save";
            GameHost.Game.AddRewardCoins(500);
            other.WaitFor(() => isLost ? otherLine.HasLost : GameServer.Instance!.KnowsAll);
            otherLine.IsCut = true;
        }
        game.App.Enter();
        line.IsCut = false;
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        GameHost.Game.TrySpendCoins(900);
        game.WaitFor(() => CoinsOnServer() == 600).Step(1);
        using var last = GameHost.StartOnMap(second, prepare: () => UseServer());
        last.WaitFor(() => GameServer.Instance!.KnowsAll || last.IsOpen("SavesResolverWindow"));
        Assert.Equal((false, 600), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    [Fact]
    public void A_gift_that_he_takes_elsewhere_is_not_taken_by_the_game_that_was_left_on()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SendGift();
        game.WaitFor(() => GameServer.Instance!.Messages.Count > 0);
        SaveElsewhere(4500, goesOn: true);
        TakeGiftElsewhere();
        // Five minutes later this game looks what is new.
        game.App.Step(300);
        game.WaitFor(() => GameServer.Instance!.Messages.Count == 0);
        game.TapAt(new(-500, 900));
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Owned(SoftCurrencyType.Carrot) > 50);
        Assert.Equal(4500, GameHost.Game.GetCoins());
    }

    // The first tap starts the machine, unless the game knows already that he has gone on elsewhere.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_comes_back_to_the_machine_does_not_play_on_in_the_game_of_then(bool isKnown)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth").Step(1);
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SaveElsewhere(4500, goesOn: true);
        game.App.Step(30);
        if (isKnown)
        {
            SendGift();
            game.WaitFor(() => GameServer.Instance!.Messages.Count > 0);
        }
        game.Tap("Spin");
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 4500);
        Assert.Equal(isKnown, GameHost.Game.GetCoins() == 4500);
        game.WaitFor(() => !game.IsOpen("WaitBackground"));
    }

    // He has played on both within a moment, and would be asked on the map. Before he is there, he goes away once more.
    [Fact]
    public void Who_comes_back_to_the_machine_does_not_wait_for_a_question_until_he_leaves_it()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.Choose("Booth").Step(1);
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SaveElsewhere(4500, goesOn: true);
        game.Tap("Spin");
        game.WaitFor(() => game.Window("SavesResolverWindow") != null);
        Assert.False(game.IsOpen("SavesResolverWindow"));
        game.App.Step(30);
        game.Tap("Spin").Step(1);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    // The game here knows that he has gone on elsewhere, but what he has there does not come.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_comes_back_with_a_bad_line_can_play_on(bool isCut)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        var release = new TaskCompletionSource();
        var line = new LineThatLosesAnswers { Holds = ("state.load", release.Task) };
        UseServer(line);
        SaveElsewhere(4500, goesOn: true);
        game.App.Step(30);
        SendGift();
        game.WaitFor(() => GameServer.Instance!.Messages.Count > 0);
        line.IsCut = isCut;
        if (isCut)
        {
            game.App.Step(300);
            game.WaitFor(() => !GameServer.Instance!.IsOnline);
        }
        else
        {
            game.TapAt(new(-500, 900));
            game.WaitFor(() => line.IsHolding).App.Step(30);
            game.Step(1).Tap("WaitBackground.GoOn").Step(1);
        }
        game.Choose("Booth");
        Assert.True(game.IsOpen("SlotMachinePopup"));
        release.SetResult();
    }

    [Fact]
    public void Who_comes_back_and_waits_patiently_for_a_slow_line_has_his_game()
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SaveElsewhere(4500, goesOn: true);
        var release = new TaskCompletionSource();
        var line = new LineThatLosesAnswers { Holds = ("state.check", release.Task) };
        UseServer(line);
        game.App.Step(30);
        game.TapAt(new(-500, 900));
        game.WaitFor(() => line.IsHolding).App.Step(25);
        release.SetResult();
        game.WaitFor(() => GameHost.Game.GetCoins() == 4500);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_chosen_a_name_or_won_minutes_of_a_rainbow_does_not_lose_them_unasked(bool isName)
    {
        using var game = StartOnline(Path.Combine(folder, "first"));
        game.WaitFor(() => GameServer.Instance!.KnowsAll);
        SaveElsewhere(4500, goesOn: true);
        if (isName) GameHost.Game.SetUserInput(GameController.UserInputNick, "Maple");
        else GameHost.Game.Owe(Goods.Rainbow, 900).LandAll();
        game.WaitFor(() => game.IsOpen("SavesResolverWindow") || GameHost.Game.GetCoins() == 4500);
        Assert.True(game.IsOpen("SavesResolverWindow"));
    }

    [Fact]
    public void A_game_that_was_left_on_saves_by_itself_and_asks_nobody_who_plays_elsewhere()
    {
        string data = Path.Combine(folder, "first");
        using (var game = StartOnline(data)) game.WaitFor(() => GameServer.Instance!.KnowsAll);
        using var leftOn = StartOnline(LeftIn(data));
        leftOn.WaitFor(() => GameServer.Instance!.KnowsAll);
        using var played = StartOnline(data);
        for (int day = 1; day <= 3; day++)
        {
            played.App.Enter();
            GameHost.Game.AddRewardCoins(500);
            played.WaitFor(() => played.IsOpen("SavesResolverWindow") || CoinsOnServer() == 1000 + 500 * day);
            Assert.False(played.IsOpen("SavesResolverWindow"));
            played.WaitFor(() => GameServer.Instance!.KnowsAll);
            leftOn.App.Enter();
            StorageController.Instance!.SaveAll();
            leftOn.WaitFor(() => GameServer.Instance!.KnowsAll && GameHost.Game.GetCoins() == 1000 + 500 * day);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_won_after_the_folder_was_copied_is_not_lost_to_the_copy(bool playsThere)
    {
        string data = Path.Combine(folder, "first"), copy;
        using (var game = StartOnline(data))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
            copy = LeftIn(data);
            GameHost.Game.AddRewardCoins(50_000);
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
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
            game.WaitFor(() => GameServer.Instance!.KnowsAll || game.IsOpen("SavesResolverWindow"));
            if (computer == data || !playsThere) Assert.Equal(51_000, GameHost.Game.GetCoins());
        }
    }

    [Fact]
    public void A_game_that_he_has_given_up_does_not_come_back_by_itself_though_a_third_computer_was_on_since()
    {
        string first = Path.Combine(folder, "first"), second, third;
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
            third = LeftIn(first);
            GameHost.Game.AddRewardCoins(100);
            game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
            second = LeftIn(first);
        }
        using (var offline = GameHost.StartOnMap(third))
        {
            StorageController.Progress.HighestLevel = 5;
            GameHost.Game.AddRewardCoins(500);
            offline.Step(1);
        }
        using (var game = StartOnline(third)) game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
        using (var offline = GameHost.StartOnMap(first))
        {
            GameHost.Game.AddRewardCoins(100);
            offline.Step(1);
        }
        foreach (string computer in (string[])[first, second, third])
        {
            using var game = GameHost.StartOnMap(computer, prepare: () => UseServer());
            game.WaitFor(() => GameServer.Instance!.KnowsAll || game.IsOpen("SavesResolverWindow"));
            Assert.Equal((computer == first, 1200), (game.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
            if (computer != first) continue;
            game.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
            game.WaitFor(() => GameServer.Instance!.KnowsAll).Step(1);
        }
    }

    void TakeGiftElsewhere() => Post("mails.acceptlifeorliferequest", """{"mailindex":[1],"incominglife":true}""", LogInHere().Session).Wait();
}
