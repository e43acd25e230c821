/*
 * Puts the season pass through month ends, restarts, competing windows, wrong clocks and damaged
 * saves. Each test is a series of Play calls, and each call is one run of the game at a given day,
 * saved at its end and continued by the next call on the same folder. Collect fills two steps,
 * whose gifts the later runs must hand out exactly once. Days count from noon on 15 May, so day 31
 * is already in the next season.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Seasonal.Pass;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>Cases that could disturb the season pass: the end of the month, other gifts, a wrong clock, a damaged save.</summary>
public sealed class PassTroubleTests : FolderTest
{
    /// <summary>Enough tokens to fill two steps.</summary>
    const int Tokens = 60;

    static VintoPassController Pass => VintoPassController.Instance;

    static VintoPassData Save => StorageController.Part<VintoPassData>();

    [Fact]
    public void At_the_first_start_in_a_new_month_the_old_seasons_gifts_come_before_the_new_invitation()
    {
        Play(day: 0, _ => Collect());
        Play(day: 31, host =>
        {
            host.Step(2);
            Assert.True(host.IsOpen("BattlePassEventPopup"));
            Assert.NotEmpty(StorageController.Progress.PendingRewards);
            // Leaving the window of the ended season does not forfeit its gifts: the box opens
            // anyway, and closing that box gives what is in it.
            host.Press(Key.Escape).Step(1);
            Assert.True(host.IsOpen("OpenGiftBoxPopup"));
            host.Press(Key.Escape).Step(3);
            Assert.Empty(StorageController.Progress.PendingRewards);
            Assert.False(host.IsOpen("BattlePassEventPopup"));
            host.VisitMachine().Step(3);
            // The season stays new while its invitation is open, and only closing it changes that.
            Assert.True(host.IsOpen("BattlePassEventPopup") && Pass.IsNew);
            host.Press(Key.Escape).Step(.5f);
            Assert.False(Pass.IsNew);
        });
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_gifts_of_an_ended_season_come_exactly_once_despite_other_windows_and_restarts(bool leavesFirst)
    {
        int carrots = 0;
        // Greeting occupies the map with a window of its own, so the pass has to wait for its
        // turn.
        Feature[] features = [new PassFeature(), new Greeting()];
        Play(day: 0, _ =>
        {
            Collect();
            carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        });
        // Adds a run of half a second in the new season, in which the player answers nothing. The
        // end of the season must still be announced in the next run.
        if (leavesFirst)
            Play(day: 31, host => host.Step(.5f), features);
        Play(
            day: 31.1,
            host =>
            {
                // The gifts have a window of their own and must not be reported as late rewards
                // too.
                Assert.Empty(GameHost.Game.LateRewards);
                host.Step(1);
                Assert.True(host.IsOpen(TestFeature.Window));
                host.Press(Key.Escape).Step(3);
                // No other window opens by itself until the player has played.
                Assert.False(host.IsOpen("BattlePassEventPopup"));
                host.VisitMachine().Step(3);
                // The word open marks the window of an ended season, which leads to the box of
                // unclaimed gifts.
                Assert.Equal("event.Pass.open", host.Window("BattlePassEventPopup")!.GetInChildren<KitButton>()!.Word.Key);
                host.Tap("Go").Step(1);
                Assert.True(host.IsOpen("OpenGiftBoxPopup"));
                // The player quits before the box is open.
            },
            features
        );
        Play(
            day: 31.2,
            host =>
            {
                host.Step(1).Press(Key.Escape).Step(3);
                // The end must not be announced a second time. If no window is open, the left side
                // is null, which passes as well.
                Assert.NotEqual("event.Pass.open", host.Window("BattlePassEventPopup")?.GetInChildren<KitButton>()!.Word.Key);
                Assert.Empty(StorageController.Progress.PendingRewards);
                // Only free gifts count, since this player has no golden ticket. Gifts lost in the
                // abrupt exit or given twice would both change the sum.
                var gifts = VintoPassPresetSettings.Current.steps.Take(2).SelectMany(step => step.free.gifts);
                int won = gifts.Where(gift => gift.Goods == Goods.Carrots).Sum(gift => gift.Count);
                Assert.Equal(carrots + won, GameHost.Owned(SoftCurrencyType.Carrot));
            },
            features
        );
    }

    [Fact]
    public void Opening_the_pass_before_the_seasons_end_was_announced_gives_the_unclaimed_gifts()
    {
        Feature[] features = [new PassFeature(), new Greeting()];
        Play(day: 0, _ => Collect());
        Play(
            day: 31,
            host =>
            {
                host.Step(1).Press(Key.Escape).Step(1);
                // The player is quicker than the announcement. The end of the old season comes
                // first, and the pass opens only after its box is closed.
                UIMainController.Open<UIVintoPassPopup>();
                host.Step(1).Tap("Go").Step(1);
                Assert.True(host.IsOpen("OpenGiftBoxPopup"));
                host.Press(Key.Escape).Step(3);
                Assert.Equal((true, 0), (host.IsOpen("VintoPassPopup"), StorageController.Progress.PendingRewards.Count));
                host.Press(Key.Escape).Step(1);
                host.VisitMachine().Step(3);
                // The player has already seen the new season in the pass, so a visit to a machine
                // brings no invitation.
                Assert.False(host.IsOpen("BattlePassEventPopup"));
            },
            features
        );
    }

    [Fact]
    public void Tokens_in_flight_still_arrive_if_a_gift_box_opens_meanwhile()
    {
        Play(day: 0, host =>
        {
            host.Step(6);
            Save.collected += 10;
            // Short enough to catch the tokens in the air, which the next line makes sure of.
            host.Step(.3f);
            Assert.True(UIGameWindow.Instance!.IsFilling);
            UIOpenGiftBoxPopup.Give(GiftPack.Of("CommonReward"));
            host.Step(4).Press(Key.Escape).Step(8);
            // The 10 tokens are fewer than the 15 of the first step, so they appear unchanged as
            // collected in it.
            Assert.Equal((false, 10), (UIGameWindow.Instance.IsFilling, Pass.Progress.Collected));
        });
    }

    [Theory]
    [InlineData(31)]
    [InlineData(62)]
    [InlineData(365)]
    public void A_clock_that_was_months_ahead_for_one_run_costs_no_golden_gift(int daysAhead)
    {
        int carrots = 0;
        Play(day: 0, _ => GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll());
        Play(daysAhead, _ => { });
        // The clock is right again, but the game follows it only from its next midnight on.
        Play(day: .05, _ => { });
        Play(day: 1.1, _ =>
        {
            Assert.True(Pass.IsPayedThisMonth);
            Collect();
            // Two steps with two gifts each. Without the ticket it would be only 2.
            Assert.Equal(4, Pass.UnclaimedCount);
            carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        });
        // On 2 June the season is over, and the 53 carrots from the free and golden gifts of both
        // steps have arrived.
        Play(day: 18, _ => Assert.Equal((0, 0, 53), (Pass.UnclaimedCount, Pass.Progress.CompletedSteps, GameHost.Owned(SoftCurrencyType.Carrot) - carrots)));
    }

    // If the end counted, a game that was left running would conflict with what the player has done on another computer.
    [Fact]
    public void The_end_of_a_season_does_not_count_as_something_the_player_did()
    {
        Play(day: 0, host =>
        {
            Collect();
            host.Step();
            // Kept as text, so that later changes to the same object cannot alter the value
            // compared with. The step before it lets the effects of Collect settle first.
            string before = FieldJson.Write(StorageController.Progress.Moments.Stretches);
            host.Skip(TimeSpan.FromDays(31)).Step(1);
            Assert.NotEmpty(StorageController.Progress.PendingRewards);
            Assert.Equal(before, FieldJson.Write(StorageController.Progress.Moments.Stretches));
        });
    }

    /// <summary>
    /// Covers a negative step, negative tokens and counts at the limit of int, where adding even a
    /// few tokens would wrap round to a negative number. The first run saves the damage, the second
    /// has to load it and still fill two steps.
    /// </summary>
    [Theory]
    [InlineData(-5, 0, 0)]
    [InlineData(3, int.MaxValue, 5)]
    [InlineData(3, -100, int.MaxValue)]
    public void A_damaged_save_does_not_stop_the_pass(int step, int collected, int waiting)
    {
        Play(day: 0, _ =>
        {
            Save.PassToday = new() { currentRewardIndex = step, currentStepCollected = collected };
            Save.collected = waiting;
        });
        Play(day: 0, _ =>
        {
            Collect();
            Assert.True(Pass.Progress is { CompletedSteps: >= 2, Collected: >= 0 });
        });
    }

    /// <summary>
    /// Adds to the tokens that already wait instead of replacing them, then has them fill the steps
    /// at once.
    /// </summary>
    static void Collect()
    {
        Save.collected += Tokens;
        Pass.Advance();
    }

    void Play(double day, Action<GameHost> play, params Feature[] features)
    {
        using var host = GameHost.StartOnMap(
            folder,
            settings => settings with { StartTime = settings.StartTime.AddDays(day) },
            greets: features.Length > 0,
            features: features
        );
        StorageController.Progress.HighestLevel = 7;
        // On day 0 the season counts as announced, so no welcome tokens disturb the sums. On other
        // days the flag stays as the save has it.
        Save.IsStartShown |= day == 0;
        play(host);
        // Reached only if the checks in play have passed. Saving comes before closing, because the
        // next run continues from this state.
        StorageController.Instance.SaveAll();
        Assert.Equal("", string.Join('\n', host.Errors));
        host.Close();
    }

    /// <summary>Opens another window as soon as the player comes to the map.</summary>
    sealed class Greeting : TestFeature
    {
        /// <summary>
        /// Opens at once instead of queueing, so its window is there before the announcements that
        /// wait.
        /// </summary>
        public override void QueueAnnouncements() => Open();
    }
}
