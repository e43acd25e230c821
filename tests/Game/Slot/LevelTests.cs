/*
 * Checks how spins raise the player's level, what a level gives and opens, and how its celebration
 * fits in with spins, windows and acts. A test starts its own host and disposes of it with using.
 * Many put the level points just below the next level, so that a single spin crosses the limit at
 * a known moment. Levels live in the shared storage, so a test can change them there, through a
 * new SlotLevel or through the machine's player, and see the same state. StartAutoSpins prepares
 * the tests that need a running series of spins without wins.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Slot;

/// <summary>
/// FolderTest supplies the folder. Two hosts started on it one after the other share what was
/// saved, which the last test relies on.
/// </summary>
public sealed class LevelTests : FolderTest
{
    [Theory]
    [InlineData(9, 2)]
    [InlineData(45, 5)]
    [InlineData(3700, 30)]
    public void Levels_come_quickly_at_first_and_slower_later(int spins, int level)
    {
        using var game = GameHost.StartOnMap(folder);
        var player = new SlotLevel();
        // Three of four spins win. For nine spins, those with i = 3 and i = 7 lose, which leaves
        // seven wins.
        for (int i = 0; i < spins; i++)
            player.AddLevelProgress(hasWon: i % 4 != 3);
        Assert.Equal(level, player.Level);
        Assert.InRange(player.Progress, 0, 1);
        // Reaching a level only collects its rewards. Stars and coins do not change until GiveAll
        // is called, so this must come before both sums are checked.
        foreach (var reward in player.Rewards)
            reward.GiveAll();
        // Each level brings a star, too. Stars open the next fair.
        Assert.Equal(level - 1, GameHost.Game.GetStars());
        // The range covers the levels from 2 to the one reached, for example 2, 3, 4 and 5 for
        // level 5. Level 1 is where the player begins, so it brings nothing. The 1000 added below
        // is what a new game starts with.
        var gifts = Enumerable.Range(2, level - 1).SelectMany(reached => SlotLevel.RewardOf(reached).gifts);
        Assert.Equal(1000 + gifts.Where(gift => gift.Goods == Goods.Coins).Sum(gift => gift.Count), GameHost.Game.GetCoins());
    }

    [Fact]
    public void Each_level_brings_gifts_even_after_the_last_one_in_the_settings()
    {
        using var game = GameHost.StartOnMap();
        // Covers the levels from 2 to 201.
        Assert.All(Enumerable.Range(2, 200), level => Assert.NotEmpty(SlotLevel.RewardOf(level).gifts));
    }

    /// <summary>
    /// One spin with a bet of 15 has to end at a definite level even if a level needs no points. A
    /// growth of 0 gives the same level as a growth of 1, so the need must not shrink to nothing
    /// after the first level.
    /// </summary>
    [Theory]
    [InlineData(0, 1.155f, 13)]
    [InlineData(14, 1, 3)]
    [InlineData(14, 0, 3)]
    public void Levels_still_rise_step_by_step_if_the_settings_ask_for_no_points_or_no_growth(float need, float growth, int level)
    {
        using var game = GameHost.StartOnMap();
        (SlotMachineSettings.Default.firstLevelNeed, SlotMachineSettings.Default.levelGrowth) = (need, growth);
        // A high bet can bring several levels at once.
        new SlotLevel().AddLevelProgress(hasWon: true, totalBet: 15);
        // Read from the storage, not from the object above, since that is where the level is kept.
        Assert.Equal(level, StorageController.Progress.Level);
    }

    /// <summary>
    /// The test feature opens at level 3. Going from 2 to 3 announces it, and so does going from 2
    /// to 4, where one title covers both levels. From 3 to 4 it is open already, so nothing is said
    /// about it.
    /// </summary>
    [Theory]
    [InlineData(1, 2, "Level 2", false)]
    [InlineData(2, 3, "Level 3", true)]
    [InlineData(3, 4, "Level 4", false)]
    [InlineData(2, 4, "Level 3–4", true)]
    public void A_new_level_announces_at_the_machine_what_it_opens_on_the_map(int before, int level, string title, bool isOpener)
    {
        using var game = GameHost.StartOnMap(folder, features: new Tent());
        // Both values are set, so that the level before the test counts as reached and its news is
        // not due any more.
        StorageController.Progress.Level = StorageController.Progress.HighestLevel = before;
        UIMainController.Open<UISlotMachinePopup>();
        game.Step();
        // The points go straight to the player of the open machine, without a spin. Lost spins
        // bring points too, so the loop ends.
        while (StorageController.Progress.Level < level)
            SlotController.Instance.MPlayer.Level.AddLevelProgress(hasWon: false);
        // A mini-game makes the same two calls: one when it opens, the other when it closes.
        GameHost.Game.InvokeSlotMachineBodyChanged(false);
        game.Step(1);
        GameHost.Game.InvokeSlotMachineBodyChanged(true);
        game.Step(2);
        // The texts are collected while the machine is still open, because the announcement
        // belongs there and not on the map.
        string[] said = [.. App.Root.GetAllInChildren<Label>().Select(label => label.Text)];
        Assert.Equal((true, isOpener), (said.Contains(title), said.Contains("New on the map: Chest!")));
        game.Press(Key.Escape).Step(1);
        game.Choose("HUD.Icon.Chest");
        // The icon can be chosen below level 3 as well, but then its window stays closed.
        Assert.Equal(level > 2, game.IsOpen(TestFeature.Window));
        Assert.Empty(game.Errors);
    }

    /// <summary>Otherwise, only one of them would be announced.</summary>
    [Fact]
    public void No_two_features_open_on_the_map_at_the_same_level()
    {
        using var game = GameHost.StartOnMap();
        var hud = UIGameWindow.Instance!;
        // Features are entered through icons or through tabs of the map, so both kinds are
        // compared together.
        var entrances = hud.Icons.Entrances.Concat(hud.GetAllInChildren<MapTab>().Select(static tab => tab.Entrance));
        // Entrances that are open from the first level are left out, as they need no announcement
        // and may share a level.
        Assert.Distinct(entrances.Select(static entrance => entrance.OpensAtLevel).Where(static level => level > 1));
    }

    sealed class Tent : TestFeature
    {
        /// <summary>
        /// Above 2 means from level 3 on, whatever argument is passed.
        /// </summary>
        public override MapIcon[] Icons => [new("icons/gift", "HUD.Icon.Chest") { OpenWindow = Open, OpensAbove = _ => 2 }];
    }

    [Theory]
    [InlineData(5)]
    // A high bet can bring two levels at once.
    [InlineData(6)]
    public void A_level_that_rewards_a_gift_box_opens_it_at_the_machine(int level)
    {
        using var game = GameHost.StartOnMap(folder);
        StorageController.Progress.Level = StorageController.Progress.HighestLevel = 4;
        UIMainController.Open<UISlotMachinePopup>();
        game.Step();
        // For level 6 the range holds 5 and 6, so the coins of both levels are added up. Single
        // also demands that each of these levels has exactly one gift of coins.
        int coins = GameHost.Game.GetCoins(),
            promised = Enumerable.Range(5, level - 4).Sum(gained => SlotLevel.RewardOf(gained).gifts.Single(gift => gift.Goods == Goods.Coins).Count);
        while (StorageController.Progress.Level < level)
            SlotController.Instance.MPlayer.Level.AddLevelProgress(hasWon: false);
        GameHost.Game.InvokeSlotMachineBodyChanged(false);
        game.Step(1);
        GameHost.Game.InvokeSlotMachineBodyChanged(true);
        // The box has to open and close again before the coins are compared, and the last step
        // gives them time to arrive.
        game.WaitFor(() => game.IsOpen("TresureFlyPopup")).WaitFor(() => !game.IsOpen("TresureFlyPopup")).Step(3);
        Assert.Equal(coins + promised, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Gifts_for_a_new_level_that_arrived_when_the_player_left_the_machine_are_not_shown_again_on_return()
    {
        using var game = GameHost.StartOnMap(folder);
        (StorageController.Progress.Level, StorageController.Part<SlotsDataLT>().levelPoints) = (4, SlotLevel.PointsFor(5) - .1f);
        // The spin lacks a tenth of a point to level 5. The player leaves while it is under way,
        // so the gifts have to arrive without a celebration at the machine.
        game.Choose("Booth").Tap("Spin").Step(.5f).Press(Key.Escape).Step(5);
        Assert.Equal((5, GameHost.Owned(SoftCurrencyType.Coins)), (StorageController.Progress.Level, GameHost.Game.GetCoins()));
        // Waits long enough for a gift box to open if the level were celebrated again.
        game.Choose("Booth").Step(3);
        Assert.False(game.IsOpen("TresureFlyPopup"));
    }

    [Fact]
    public void A_level_reached_behind_an_act_is_celebrated_after_it()
    {
        using var game = GameHost.StartOnMap(folder);
        // The first spin is enough for level 2, and the act opens while that result is still to
        // come.
        StorageController.Part<SlotsDataLT>().levelPoints = SlotLevel.PointsFor(2) - .1f;
        GameHost.Game.SetCurrency(5, SoftCurrencyType.Carrot);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1).Tap("Spin").Step(1).Tap(App.Root.GetInChildren<FreeCarrots>()!).Step(1);
        Assert.True(AdvertisementManager.Instance.IsShowing);
        // The title marks the celebration. The act must be over at the first moment the title can
        // be found.
        game.StepUntil(() => App.Root.GetInChildren<SkeletalTitle>() != null);
        Assert.False(AdvertisementManager.Instance.IsShowing);
    }

    [Fact]
    public void Players_are_not_told_that_they_have_no_carrots_just_before_a_new_level_brings_some()
    {
        using var game = GameHost.StartOnMap(folder);
        (StorageController.Progress.Level, StorageController.Part<SlotsDataLT>().levelPoints) = (4, SlotLevel.PointsFor(5) - .1f);
        // The one carrot pays for the first spin, so the second tap comes with none left, shortly
        // before the gifts of level 5.
        GameHost.Game.SetCurrency(1, SoftCurrencyType.Carrot);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        var slot = SlotController.Instance;
        (slot.DdaController.EnableDDA, slot.DdaController.dDAPresetTaskType) = (false, DdaController.DDAPresetTaskType.NoWins);
        game.Tap("Spin").StepUntil(() => !slot.ReelsSpin).Step(.1f).Tap("Spin").Step(.2f);
        Assert.False(game.IsOpen("AskAdsPopup"));
        // The carrots must really arrive. Otherwise the missing question would leave the player
        // stuck without a word.
        game.WaitFor(() => GameHost.Game.getCarrots() > 0);
    }

    [Fact]
    public void The_map_shows_what_the_next_level_brings()
    {
        using var game = GameHost.StartOnMap(folder);
        (string, string) Shown() => (game.Find("LevelSign")!.GetInChildren<Plate>()!.Words.Text, game.Find("LevelSign")!.GetInChildren<GoodsIcon>()!.Name);

        Assert.Equal(("To level 2", "coins"), Shown());
        // A new SlotLevel in each round still makes progress, because the points are kept in the
        // storage and not in the object.
        while (StorageController.Progress.Level < 2)
            new SlotLevel().AddLevelProgress(hasWon: true);
        game.Step();
        Assert.Equal(("To level 3", "double-collect"), Shown());
    }

    // Starts automatic spins that win nothing.
    GameHost StartAutoSpins()
    {
        // The caller owns the returned host and has to dispose of it.
        var game = GameHost.StartOnMap(folder);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step();
        var slot = SlotController.Instance;
        (slot.DdaController.EnableDDA, slot.DdaController.dDAPresetTaskType) = (false, DdaController.DDAPresetTaskType.NoWins);
        // This call only switches the mode. The change to the pre-spin state starts the first
        // spin, so wins have to be ruled out before it.
        slot.controls.SetAutoSpinsMode();
        slot.ChangeState(slot.preSpinState);
        return game;
    }

    [Fact]
    public void Automatic_spins_wait_while_a_question_is_open()
    {
        using var game = StartAutoSpins();
        game.Step(1);
        UIAlertWindowPopup.Ask(new(), static _ => { });
        // Lets the spin that is already running end, so that the count taken next is stable.
        game.Step(5);
        int left = GameHost.Game.getCarrots();
        game.Step(10);
        Assert.Equal(left, GameHost.Game.getCarrots());
        UIMainController.Window<UIAlertWindowPopup>().CloseWindow();
        game.Step(10);
        // A spin costs one carrot here. At least two must be gone after the window closes, which
        // proves that the series goes on and not just a single spin.
        Assert.InRange(GameHost.Game.getCarrots(), 0, left - 2);
    }

    [Fact]
    public void Holding_the_spin_button_starts_no_spin_behind_a_window_that_has_opened_meanwhile()
    {
        using var game = StartAutoSpins();
        // The tap ends the series during its first spin, which leaves 49 of 50 carrots.
        game.Step(1).Tap("Spin").Step(5);
        UIAlertWindowPopup.Ask(new(), static _ => { });
        // Calls the handler directly, as if the finger had been down since before the window
        // opened. The mode is switched on, but no carrot may be spent behind the window.
        SlotController.Instance.Spin_LongPointerDown();
        game.Step(1);
        Assert.Equal((49, true), (GameHost.Game.getCarrots(), SlotController.Instance.controls.Auto));
    }

    [Fact]
    public void Automatic_spins_wait_while_an_act_is_shown()
    {
        using var game = StartAutoSpins();
        GameHost.Game.SetCurrency(9, SoftCurrencyType.Carrot);
        game.Step(1).Tap(App.Root.GetInChildren<FreeCarrots>()!).Step(1);
        Assert.True(AdvertisementManager.Instance.IsShowing);
        int spins = GameHost.Game.GetSpinCount();
        // Waits for the next spin to be counted. If the series did not pause, that would happen
        // while the act is still showing.
        game.StepUntil(() => GameHost.Game.GetSpinCount() > spins);
        Assert.False(AdvertisementManager.Instance.IsShowing);
    }

    [Fact]
    public void No_automatic_spin_starts_while_the_player_leaves_the_machine()
    {
        using var game = StartAutoSpins();
        // The losing state follows the end of a spin, so the series is between two spins and the
        // next one is near.
        game.StepUntil(() => SlotController.Instance.CurrentState == SlotController.Instance.looseState);
        int left = GameHost.Game.getCarrots();
        // The next spin would start during the closing animation.
        game.Step(.9f).Press(Key.Escape).Step(1);
        Assert.Equal(left, GameHost.Game.getCarrots());
        // Automatic spins have ended. After the player's return, a tap starts a single spin.
        game.Choose("Booth").Tap("Spin").Step(20);
        // Twenty steps would be enough for several spins, so one missing carrot shows that the
        // series has not come back.
        Assert.Equal(left - 1, GameHost.Game.getCarrots());
    }

    [Fact]
    public void Automatic_spins_do_not_wait_for_the_celebration_of_a_level_that_the_player_left()
    {
        using var game = StartAutoSpins();
        // Set while the first spin is running, so the series reaches level 2 within a spin or so
        // and the title appears.
        StorageController.Part<SlotsDataLT>().levelPoints = SlotLevel.PointsFor(2) - .1f;
        game.StepUntil(() => App.Root.GetInChildren<SkeletalTitle>() != null).Press(Key.Escape).Step(1);
        game.Choose("Booth");
        int spins = GameHost.Game.GetSpinCount();
        var button = Host.Middle(game.Find("Spin")!);
        game.Down(button).Step(1.5f).Up(button).Step(15);
        // Two more spins are required, since the press might start one even if the series then got
        // stuck behind the abandoned celebration.
        Assert.InRange(GameHost.Game.GetSpinCount(), spins + 2, int.MaxValue);
    }

    [Fact]
    public void Automatic_spins_that_the_player_stops_during_the_celebration_of_a_level_do_not_continue_after_it()
    {
        using var game = StartAutoSpins();
        StorageController.Part<SlotsDataLT>().levelPoints = SlotLevel.PointsFor(2) - .1f;
        var slot = SlotController.Instance;
        // By then, the next spin would start if it did not wait for the celebration.
        game.StepUntil(() => slot.IsCelebratingLevel && !slot.ReelsSpin).Step(1.2f);
        // Makes sure that the pause has not ended yet. Without this, the tap below could meet a
        // spin instead of the celebration.
        Assert.True(slot.IsCelebratingLevel);
        int spins = GameHost.Game.GetSpinCount();
        // The reels stand still, but the series is still on, so this tap ends it and does not
        // start a spin.
        game.Tap("Spin").Step(10);
        Assert.Equal((false, spins), (slot.IsCelebratingLevel, GameHost.Game.GetSpinCount()));
    }

    [Fact]
    public void Automatic_spins_wait_while_the_ribbon_of_a_new_level_is_shown()
    {
        using var game = StartAutoSpins();
        int seen = 0;
        // Ends when the carrots are nearly used up. The short steps inside keep the loop from
        // jumping over a ribbon.
        while (GameHost.Game.getCarrots() > 10)
        {
            game.Step(.1f);
            if (App.Root.GetInChildren<SkeletalTitle>() == null)
                continue;
            seen++;
            Assert.NotEqual(SlotController.Instance.spinState, SlotController.Instance.CurrentState);
        }
        // Without a ribbon, the check in the loop would not have run and the test would prove
        // nothing.
        Assert.NotEqual(0, seen);
    }

    [Fact]
    public void The_ribbon_of_a_new_level_stays_until_the_first_reel_stops_if_the_player_spins_on()
    {
        using var game = GameHost.StartOnMap(folder);
        StorageController.Part<SlotsDataLT>().levelPoints = SlotLevel.PointsFor(2) - .1f;
        // Enough for both spins: the one that reaches the level and the one that is started under
        // the ribbon.
        GameHost.Game.SetCurrency(5, SoftCurrencyType.Carrot);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        var slot = SlotController.Instance;
        (slot.DdaController.EnableDDA, slot.DdaController.dDAPresetTaskType) = (false, DdaController.DDAPresetTaskType.NoWins);
        // The second tap comes as soon as the title appears, so the new spin and the ribbon
        // overlap.
        game.Tap("Spin").StepUntil(() => App.Root.GetInChildren<SkeletalTitle>() != null).Tap("Spin").Step(1);
        Assert.True(slot.ReelsSpin && App.Root.GetInChildren<SkeletalTitle>() != null);
        game.StepUntil(() => !slot.ReelsSpin);
        Assert.Null(App.Root.GetInChildren<SkeletalTitle>());
    }

    // Level 2000 would need more points than a number can hold.
    [Theory, InlineData(7, -1), InlineData(7, 0), InlineData(2000, 50_000)]
    public void A_player_with_invalid_level_points_keeps_their_level(int level, float points)
    {
        // This host is disposed of before the next one starts, so the values pass through the
        // folder, as they do when a player returns.
        using (GameHost.StartOnMap(folder))
        {
            StorageController.Progress.Level = level;
            StorageController.Part<SlotsDataLT>().levelPoints = points;
        }
        using (GameHost.StartOnMap(folder))
        {
            var levels = new SlotLevel();
            Assert.False(levels.Progress < 0);
            // A lost spin makes the level be worked out again from the stored points. It must
            // neither fall to fit too few points nor rise.
            levels.AddLevelProgress(hasWon: false);
            Assert.Equal(level, levels.Level);
        }
    }
}
