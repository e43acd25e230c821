/*
 * Plays whole runs of the game at chosen times and checks what GameController makes of balances,
 * hearts, timed effects and feature openings. Start begins a run a number of hours after a fixed
 * noon. Tests often open several hosts in turn on the same folder, so a later run reads the save
 * of an earlier one with a clock that has moved on, jumped or been set back. Within a run, Step,
 * Skip and Idle move the time.
 */
using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Core.State;

public sealed class GameControllerTests : FolderTest
{
    /// <summary>Twenty years, in hours.</summary>
    const double Decades = 20 * 365 * 24;

    /// <summary>
    /// A fixed time in UTC keeps the results independent of the date and the time zone of the
    /// computer.
    /// </summary>
    readonly DateTimeOffset noon = new(2030, 5, 15, 12, 0, 0, TimeSpan.Zero);

    /// <summary>
    /// The two actions are joined into one, with prepare first, so it can change settings before
    /// GameController is created. If prepare is null, only the creation remains.
    /// </summary>
    Host Start(double hoursLater = 0, Action? prepare = null) =>
        new(prepare + (() => GameController.CreateInstance(keepAcrossScenes: true)), folder, settings =>
            settings with
            {
                StartTime = noon.AddHours(hoursLater),
            }
        );

    /// <summary>
    /// Each host creates a new controller, so the instance is looked up on each use and not kept in
    /// a field.
    /// </summary>
    static GameController Game => GameController.Instance;

    [Fact]
    public void Balances_boosters_and_timers_are_there_again_after_a_restart()
    {
        using (var host = Start())
        {
            host.Step();
            Game.AddRewardCoins(250);
            // The change asks for no save of its own, but it has to be part of what is saved when
            // the game closes.
            Game.AddRewardCarrots(-7, ignoreSave: true);
            Game.AddBooster(BoosterType.BonusMoves3, 3);
            Game.UseInfinityLives(600);
            Game.DoubleChip.AddTime(900);
            host.Close();
            Assert.Empty(host.Errors);
        }
        using (var host = Start(hoursLater: .1))
        {
            host.Step();
            Assert.Equal((1250, 43, 3), (Game.GetCoins(), Game.getCarrots(), Game.GetBoosterCount(BoosterType.BonusMoves3)));
            // A tenth of an hour is 360 seconds, which leaves 600 - 360 = 240 and 900 - 360 = 540.
            Assert.Equal((240, 540), (Game.GetInfinityLivesTimeLeft(), Game.DoubleChip.SecondsLeft));
            Assert.True(Game.IsInfiniteLives);
        }
    }

    [Fact]
    public void A_timed_effect_extended_as_the_computer_wakes_from_sleep_gets_no_extra_time()
    {
        using var host = Start();
        host.Step();
        Game.DoubleChip.AddTime(400);
        host.Step();
        // The extension is scheduled for the next frame, the same one in which the clock jumps by
        // seven hours. The result has to be 400 + 600 = 1000 seconds, with none of the 25200
        // seconds of the jump added or taken away.
        App.After(0, () => Game.DoubleChip.AddTime(600));
        host.App.Step(App.FrameLength, App.Clock.WallClock.AddHours(7));
        host.Step();
        Assert.InRange(Game.DoubleChip.SecondsLeft, 998, 1000);
    }

    [Fact]
    public void A_clock_decades_ahead_starts_no_timed_effects_and_hearts_still_recover()
    {
        // This run takes place around 2050. Seconds counted from 1970 stop fitting into an int in
        // January 2038, so times this late can overflow if they are kept in one.
        using (var host = Start(Decades))
        {
            host.Step();
            Assert.False(Game.IsInfiniteLives || Game.TimedRainbow.IsRunning || Game.DoubleChip.IsRunning);
            Game.RemoveOneHeart();
            host.Step();
        }
        using (var host = Start(Decades + 1))
        {
            host.Step();
            Assert.Equal(5, Game.GetHearts());
        }
    }

    [Fact]
    public void A_timed_effect_keeps_its_remaining_time_if_the_clock_was_decades_ahead_for_one_run()
    {
        // The jump of twenty years does not count as time that has passed. In the third run the
        // clock is behind the last save, so the remaining time is kept whole and even the one real
        // hour is not taken off.
        foreach (double hours in (double[])[0, Decades, 1])
        {
            using var host = Start(hours);
            host.Step();
            if (hours == 0)
                Game.DoubleChip.AddTime(7200);
            Assert.InRange(Game.DoubleChip.SecondsLeft, 7190, 7200);
            host.Close();
        }
    }

    [Fact]
    public void All_hearts_that_recovered_while_the_game_was_closed_are_there_on_the_first_frame()
    {
        using (var host = Start())
        {
            host.Step();
            for (int i = 0; i < 3; i++)
                Game.RemoveOneHeart();
            host.Step();
            Assert.Equal(2, Game.GetHearts());
        }
        // Three hearts at 1800 seconds each take 5400 of the 7200 seconds that have passed. They
        // all have to be there after one step, not one more per frame.
        using (var host = Start(hoursLater: 2))
        {
            host.Step();
            Assert.Equal(5, Game.GetHearts());
            Assert.False(Game.IsWaitingForNextHeart(out _));
        }
    }

    [Theory]
    [InlineData(true, 1.0 / 60, 4)] // back after a minute: the level counts as given up
    [InlineData(false, 1.0 / 60, 5)]
    [InlineData(true, 1, 5)]
    [InlineData(true, -1, 5)] // the clock was set back, which is not the player's fault
    public void A_heart_is_lost_only_if_the_game_restarts_soon_after_quitting_during_a_level(bool wasInLevel, double hoursLater, int hearts)
    {
        using (var host = Start())
        {
            host.Step();
            Assert.Equal(5, Game.GetHearts());
            // This is the state that a game closed in the middle of a level leaves behind. The
            // next start reads it from the save.
            StorageController.Progress.Match3LevelStarted = wasInLevel;
            StorageController.Instance.SaveAll();
        }
        using (var host = Start(hoursLater))
        {
            host.Step();
            Assert.Equal(hearts, Game.GetHearts());
        }
    }

    [Fact]
    public void Setting_the_clock_back_repeatedly_neither_extends_nor_shortens_infinite_lives()
    {
        using var host = Start();
        host.Step();
        Game.UseInfinityLives(600);
        // In each round one minute passes and the clock is then set back by twice the number of
        // the round. Only the minutes that passed may count: after round 3 the range is 415 to
        // 420. The loop ends at 9 because ten minutes would use up all 600 seconds.
        for (int minutes = 1; minutes <= 9; minutes++)
        {
            host.Skip(TimeSpan.FromMinutes(1)).Skip(TimeSpan.FromMinutes(-minutes * 2)).Step();
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 595 - minutes * 60, 600 - minutes * 60);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(24 * 365)]
    [InlineData(-3)]
    [InlineData(-24 * 365)]
    public void A_clock_that_jumps_and_returns_while_the_game_runs_does_not_shorten_infinite_lives(int hours)
    {
        using var host = Start();
        host.Step();
        Game.UseInfinityLives(600);
        Game.RemoveOneHeart();
        host.Step();
        // With 1 the clock goes an hour ahead and then returns, with -3 it goes back three hours
        // first. Infinite lives keep their 600 seconds after both moves.
        foreach (int turned in (int[])[hours, -hours])
        {
            host.Skip(TimeSpan.FromHours(turned)).Step();
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 595, 600);
            // A jump forward may mean that the computer slept, so the hearts recover.
            if (hours > 0)
                Assert.Equal(5, Game.GetHearts());
            else if (turned < 0)
                Assert.InRange(Game.GetHeartRecoveryTimeLeft(), 1795, 1800);
        }
    }

    [Fact]
    public void Infinite_lives_run_down_while_the_game_is_minimised()
    {
        using var host = Start();
        host.Step();
        Game.UseInfinityLives(600);
        // Unlike a jump of the clock, time spent minimised counts: four minutes are 240 seconds,
        // which leaves 360.
        host.Minimise().Idle(TimeSpan.FromMinutes(4)).Restore().Step();
        Assert.InRange(Game.GetInfinityLivesTimeLeft(), 355, 360);
    }

    [Fact]
    public void Hearts_above_the_normal_limit_are_lost_when_the_season_pass_ends()
    {
        using var host = Start();
        host.Step();
        GameController.HasHigherHeartLimit.Supply(() => true);
        Game.RefillHearts(3);
        // The limit falls while more hearts than usual are stored. The count must drop to 5 at
        // once.
        GameController.HasHigherHeartLimit.Supply(() => false);
        Assert.Equal(5, Game.GetHearts());
        Game.RemoveOneHeart();
        // This shows that the extra hearts are gone and not just hidden. If 8 were still stored,
        // taking one would leave 7, which would again read as 5.
        Assert.Equal(4, Game.GetHearts());
    }

    [Theory]
    [InlineData(5)]
    [InlineData(24 * 365 * 40)]
    [InlineData(-24 * 365 * 40)]
    public void After_a_run_with_a_wrong_clock_the_balance_is_kept_hearts_recover_and_infinite_lives_end(double hoursOff)
    {
        using (var host = Start())
        {
            host.Step();
            Game.AddRewardCoins(7);
            Game.RemoveOneHeart();
            host.Step();
        }
        // The clock is wrong only in this run, by five hours or about forty years in either
        // direction. Its save therefore contains finish times that make no sense to the next run.
        using (var host = Start(hoursOff))
        {
            host.Step();
            Game.UseInfinityLives(600);
        }
        using (var host = Start(hoursLater: 1))
        {
            // Thirteen hours are far more than the 600 seconds of infinite lives and the 1800
            // seconds for the missing heart, so both must be settled however the finish times were
            // corrected.
            host.Step(.1f).Minimise().Idle(TimeSpan.FromHours(13)).Restore().Step();
            Assert.Equal((1007, 5, false), (Game.GetCoins(), Game.GetHearts(), Game.IsInfiniteLives));
            Assert.Empty(host.Errors);
        }
    }

    [Fact]
    public void Infinite_lives_add_up_and_an_event_is_raised_when_they_end()
    {
        using var host = Start();
        host.Step();
        var heard = new List<bool>();
        Game.OnIsInfiniteLivesChange += heard.Add;
        Game.UseInfinityLives(600);
        Game.UseInfinityLives(600);
        Assert.Equal(1200, Game.GetInfinityLivesTimeLeft());
        host.Minimise().Idle(TimeSpan.FromMinutes(21)).Restore().Step();
        // The second extension raises the event with true again, although nothing has changed for
        // the listener. The 21 minutes are 1260 seconds, just past the 1200 that had added up.
        Assert.Equal([true, true, false], heard);
    }

    [Fact]
    public void The_player_cannot_spend_more_than_the_balance_or_a_negative_amount()
    {
        using var host = Start();
        host.Step();
        var changes = new List<(int, int)>();
        Game.OnCurrencyChanged += (_, change) => changes.Add((change.Old, change.New));
        Assert.False(Game.TrySpendCoins(1001));
        Assert.False(Game.TrySpendCoins(-1));
        Assert.True(Game.TrySpendCoins(1000));
        // The two refused attempts raise no event, so only the change from 1000 to 0 is recorded.
        Assert.Equal([(1000, 0)], changes);
        // A negative amount is an error for this method, whereas TrySpendCoins answers it with
        // false.
        Assert.Throws<ArgumentException>(() => Game.TrySubstractCurrency(-1, SoftCurrencyType.Carrot, true));
    }

    [Fact]
    public void Hearts_above_the_limit_wait_in_the_inbox()
    {
        using var host = Start();
        host.Step();
        Game.RemoveOneHeart();
        // One heart fills the gap from 4 to 5. The other two go to the inbox as a single request
        // with a count of 2.
        Game.RefillHearts(3);
        Assert.Equal(5, Game.GetHearts());
        StorageController.Instance.SaveAll();
        Assert.Equal(2, Assert.Single(StorageController.Part<RequestData>().requests).count);
    }

    [Fact]
    public void Minimising_the_game_while_a_soft_reset_is_pending_loses_no_progress()
    {
        using (var host = Start())
        {
            host.Step();
            Game.SoftReset();
            // The reset has been requested but not carried out, as no frame has passed. Coins
            // added in between must be in the save that minimising makes.
            Game.AddRewardCoins(5);
            host.Minimise();
        }
        using (var host = Start(hoursLater: 1))
        {
            host.Step();
            Assert.Equal(1005, Game.GetCoins());
        }
    }

    [Fact]
    public void Play_time_keeps_adding_up_after_a_switch_to_another_save_and_after_a_crash()
    {
        using (var host = Start())
        {
            host.Step(60);
            var other = SaveUserData.CreateInitial();
            other.userData.onlineTime = 1000;
            // The other save is stored first, then read, and only then does the reset make the
            // game continue with it.
            LocalStorage.Instance.SaveUserProgress(other);
            StorageController.Instance.ReadAll();
            Game.SoftReset();
            host.Step(5).Minimise().Restore().Step(5);
            StorageController.Instance.SaveAll();
            host.Step();
        }
        using (var host = Start(hoursLater: 1))
        {
            host.Step();
            // The 60 seconds at the beginning belong to the save that was replaced. Only the two
            // times 5 seconds after the switch are added to the 1000.
            Assert.InRange(StorageController.User.onlineTime, 1009, 1011);
        }
    }

    [Fact]
    public void Features_added_by_an_update_open_one_per_visit_for_players_already_above_their_level()
    {
        // IsFeatureOpen expects a function that picks a level from the settings. This one ignores
        // the settings and returns the level under test. The result is sorted so that it can be
        // compared with a fixed list.
        int[] Open() => [.. Game.GameSettings.OpeningLevels.Where(level => Game.IsFeatureOpen(_ => level)).Order()];

        using (var host = Start())
        {
            host.Step();
            StorageController.Progress.HighestLevel = 15;
            Assert.Equal([1, 2, 6, 11, 14], Open());
            // A save from before the other features were added has only these levels.
            StorageController.Progress.Openings = [1, 2];
        }
        using (var host = Start(hoursLater: 1))
        {
            host.Step();
            Assert.Equal([1, 2, 6], Open());
            // Coming back after ten minutes minimised is still the same visit, so nothing more
            // opens.
            host.Minimise().Skip(TimeSpan.FromMinutes(10)).Restore();
            Assert.Equal([1, 2, 6], Open());
        }
        using (var host = Start(hoursLater: 2))
        {
            host.Step();
            Assert.Equal([1, 2, 6, 11], Open());
        }
        using (var host = Start(hoursLater: 3))
        {
            host.Step();
            Assert.Equal([1, 2, 6, 11, 14], Open());
        }
        // After a run of a build that lacks some of these features, they are still open.
        using (var older = Start(hoursLater: 4, RemoveTwoFeatures))
        {
            older.Step();
            // The build without the two features writes the save, too. It has to keep the openings
            // that it does not use itself.
            StorageController.Instance.SaveAll();
        }
        using (var host = Start(hoursLater: 5))
        {
            host.Step();
            Assert.Equal([1, 2, 6, 11, 14], Open());
        }

        static void RemoveTwoFeatures()
        {
            var settings = ResourceManager.GetGameSettings();
            settings.VintoPassOpenMatchLevel = settings.ClanOpenMatch3Level = 0;
        }
    }

    [Fact]
    public void Removed_data_stays_removed()
    {
        using (var host = Start())
        {
            host.Step();
            Game.AddRewardCoins(5000);
            Game.RemoveData();
            // Steps, minimising and restoring are all occasions to save. None of them may write
            // the old balance back after the removal.
            host.Step().Minimise().Restore().Step();
        }
        using (var host = Start(hoursLater: 1))
        {
            host.Step();
            // A new save starts with 1000 coins, so nothing is left of the 5000 added before.
            Assert.Equal(1000, Game.GetCoins());
        }
    }
}
