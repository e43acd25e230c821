using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Seasonal.Pass;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>What may come between the player and his season pass: the month's end, other gifts, a wrong clock, a damaged save.</summary>
public sealed class PassTroubleTests : FolderTest
{
    /// <summary>Fill two steps.</summary>
    const int Tokens = 60;

    static VintoPassController Pass => VintoPassController.Instance!;

    static VintoPassData Save => StorageController.Part<VintoPassData>();

    [Fact]
    public void Whoever_starts_in_a_new_month_gets_the_old_seasons_box_before_he_hears_of_the_new_one()
    {
        Play(day: 0, _ => Collect());
        Play(day: 31, host =>
        {
            host.Step(2);
            Assert.True(host.IsOpen("BattlePassEventPopup"));
            Assert.NotEmpty(StorageController.Progress.PendingRewards);
            host.Press(Key.Escape).Step(1);
            Assert.True(host.IsOpen("OpenGiftBoxPopup"));
            host.Press(Key.Escape).Step(3);
            Assert.Empty(StorageController.Progress.PendingRewards);
            Assert.False(host.IsOpen("BattlePassEventPopup"));
            host.ComeBack().Step(3);
            Assert.True(host.IsOpen("BattlePassEventPopup") && Pass.IsNew);
            host.Press(Key.Escape).Step(.5f);
            Assert.False(Pass.IsNew);
        });
    }

    [Theory, InlineData(false), InlineData(true)]
    public void An_old_seasons_gifts_come_in_its_own_window_and_once_whatever_greets_the_player_and_whenever_he_leaves(bool leavesFirst)
    {
        int carrots = 0;
        Feature[] features = [new PassFeature(), new Greeting()];
        Play(day: 0, _ =>
        {
            Collect();
            carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        });
        if (leavesFirst) Play(day: 31, host => host.Step(.5f), features);
        Play(day: 31.1, host =>
        {
            Assert.Empty(GameHost.Game.Arrived);
            host.Step(1);
            Assert.True(host.IsOpen(OwnFeature.Window));
            host.Press(Key.Escape).Step(3);
            // One window is enough until he has played.
            Assert.False(host.IsOpen("BattlePassEventPopup"));
            host.ComeBack().Step(3);
            Assert.Equal("event.Pass.open", host.Window("BattlePassEventPopup")!.GetBelow<KitButton>()!.Word.Key);
            host.Tap("Go").Step(1);
            Assert.True(host.IsOpen("OpenGiftBoxPopup"));
            // He is gone before it is open.
        }, features);
        Play(day: 31.2, host =>
        {
            host.Step(1).Press(Key.Escape).Step(3);
            Assert.NotEqual("event.Pass.open", host.Window("BattlePassEventPopup")?.GetBelow<KitButton>()!.Word.Key);
            Assert.Empty(StorageController.Progress.PendingRewards);
            Assert.Equal(carrots + VintoPassPresetSettings.Current.steps.Take(2).SelectMany(step => step.free.gifts).Where(gift => gift.Goods == Goods.Carrots).Sum(gift => gift.Count),
                GameHost.Owned(SoftCurrencyType.Carrot));
        }, features);
    }

    [Fact]
    public void Who_opens_the_pass_before_he_has_heard_of_the_seasons_end_gets_there_what_he_had_left()
    {
        Feature[] features = [new PassFeature(), new Greeting()];
        Play(day: 0, _ => Collect());
        Play(day: 31, host =>
        {
            host.Step(1).Press(Key.Escape).Step(1);
            UIMainController.Open<UIVintoPassPopup>();
            host.Step(1).Tap("Go").Step(1);
            Assert.True(host.IsOpen("OpenGiftBoxPopup"));
            host.Press(Key.Escape).Step(3);
            Assert.Equal((true, 0), (host.IsOpen("VintoPassPopup"), StorageController.Progress.PendingRewards.Count));
            host.Press(Key.Escape).Step(1);
            host.ComeBack().Step(3);
            Assert.False(host.IsOpen("BattlePassEventPopup"));
        }, features);
    }

    [Fact]
    public void A_gift_box_that_comes_while_tokens_fly_does_not_keep_them_from_arriving() => Play(day: 0, host =>
    {
        host.Step(6);
        Save.collected += 10;
        host.Step(.3f);
        Assert.True(UIGameWindow.Instance!.IsFilling);
        UIOpenGiftBoxPopup.Give(GiftPack.Of("CommonReward"));
        host.Step(4).Press(Key.Escape).Step(8);
        Assert.Equal((false, 10), (UIGameWindow.Instance.IsFilling, Pass.Place.Collected));
    });

    [Theory]
    [InlineData(31)]
    [InlineData(62)]
    [InlineData(365)]
    public void A_clock_that_ran_ahead_and_is_right_again_costs_no_golden_gift(int daysAhead)
    {
        int carrots = 0;
        Play(day: 0, _ => GameHost.Game.Owe(Goods.SeasonPass, 1).LandAll());
        Play(daysAhead, _ => { });
        // The clock is believed again on the next day that it shows.
        Play(day: .05, _ => { });
        Play(day: 1.1, _ =>
        {
            Assert.True(Pass.IsPayedThisMonth);
            Collect();
            Assert.Equal(4, Pass.Unclaimed);
            carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        });
        Play(day: 18, _ => Assert.Equal((0, 0, 53), (Pass.Unclaimed, Pass.Place.Step, GameHost.Owned(SoftCurrencyType.Carrot) - carrots)));
    }

    // So it also ends in a game that was left on, whose player has gone on elsewhere.
    [Fact]
    public void A_season_that_ends_by_itself_is_nothing_that_he_has_played() => Play(day: 0, host =>
    {
        Collect();
        host.Step();
        string before = FieldJson.Write(StorageController.Progress.Moments.Stretches);
        host.App.Step((float)TimeSpan.FromDays(31).TotalSeconds);
        host.Step(1);
        Assert.NotEmpty(StorageController.Progress.PendingRewards);
        Assert.Equal(before, FieldJson.Write(StorageController.Progress.Moments.Stretches));
    });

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
            Assert.True(Pass.Place is { Step: >= 2, Collected: >= 0 });
        });
    }

    static void Collect()
    {
        Save.collected += Tokens;
        Pass.Advance();
    }

    void Play(double day, Action<GameHost> play, params Feature[] features)
    {
        using var host = GameHost.StartOnMap(folder, settings => settings with { Start = settings.Start.AddDays(day) }, greets: features.Length > 0, features: features);
        StorageController.Progress.HighestLevel = 7;
        Save.IsStartShown |= day == 0;
        play(host);
        StorageController.Instance!.SaveAll();
        Assert.Equal("", string.Join('\n', host.Errors));
        host.Close();
    }

    /// <summary>Tells something else as soon as he comes.</summary>
    sealed class Greeting : OwnFeature
    {
        public override void Greet() => Open();
    }
}
