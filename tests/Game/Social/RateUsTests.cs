/*
 * Checks when the rating question may be asked and where its two answers lead. The tests feed bets
 * and wins straight into MachineStatistics, move the game's clock by days and read
 * UIRateUsPopup.IsGoodMoment, or open the popup themselves and tap through it. MachineStatistics,
 * StorageController and Device.Current are reached through statics, so a GameHost has to be
 * started before they are used.
 */
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Sharing;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Social;

public sealed class RateUsTests : FolderTest
{
    [Fact]
    public void A_player_who_returns_after_some_days_is_asked_for_a_rating_only_after_a_win()
    {
        using (GameHost.StartOnMap(folder))
            Win();
        // The first session is disposed before this one starts in the same folder, so the save
        // with its 80 spins and its win is carried over. Four days and an old win are still not
        // enough: the answer stays false until this session has a win of its own.
        using var game = GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(4) });
        WebPages.SetAll();
        Assert.False(UIRateUsPopup.IsGoodMoment(GameHost.Game));
        Win();
        Assert.True(UIRateUsPopup.IsGoodMoment(GameHost.Game));

        static void Win()
        {
            MachineStatistics.Instance.slotMachine.spin = 80;
            MachineStatistics.Instance.OnBet(1, manual: true);
            MachineStatistics.Instance.OnSpinWinCoin(20);
        }
    }

    [Fact]
    public void An_unanswered_rating_question_is_asked_three_times_days_apart_and_only_after_a_win()
    {
        using var game = GameHost.StartOnMap();
        WebPages.SetAll();
        bool IsGoodMoment() => UIRateUsPopup.IsGoodMoment(GameHost.Game);
        MachineStatistics.Instance.OnBet(1, manual: true);
        StorageController.Progress.Spin = 80;
        MachineStatistics.Instance.OnSpinWinCoin(20);
        Assert.False(IsGoodMoment());
        game.Skip(TimeSpan.FromDays(4));
        Assert.True(IsGoodMoment());
        // A lost spin takes the good moment away although the days and spins still suffice, and
        // the next win brings it back.
        MachineStatistics.Instance.OnSpinFailedCount();
        Assert.False(IsGoodMoment());
        MachineStatistics.Instance.OnSpinWinCoin(20);
        // Closing the popup without an answer makes the moment bad at once. Three days later it is
        // good again after the first and second time, but not after the third.
        for (int asked = 1; asked <= 3; asked++)
        {
            UIMainController.Open<UIRateUsPopup>();
            game.Step(1).Tap("Close").Step(1);
            Assert.False(IsGoodMoment());
            game.Skip(TimeSpan.FromDays(3));
            Assert.Equal(asked < 3, IsGoodMoment());
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Players_who_like_the_game_are_sent_to_the_rating_page_and_others_to_support()
    {
        using var game = GameHost.StartOnMap();
        WebPages.SetAll();
        var device = new FakeDevice();
        Device.Current = device;
        LocalStorage.Instance.SaveUserTag("K7M2QXAB");
        UIMainController.Open<UIRateUsPopup>();
        game.Step(1).Tap("RateUs.NotGood").Step(1);
        var mail = Assert.Single(device.Opened);
        Assert.StartsWith("mailto:help@", mail.AbsoluteUri);
        // Support finds the player by their tag.
        Assert.Contains("K7M2QXAB", mail.Query);
        Assert.False(game.IsOpen("RateUsPopup"));
        Assert.Equal(10, StorageController.Progress.EverRatedUs);

        // Without this reset the last assertion would pass on the 10 that the first answer left
        // behind.
        StorageController.Progress.EverRatedUs = 0;
        UIMainController.Open<UIRateUsPopup>();
        game.Step(1).Tap("RateUs.Great").Step(2).Tap("RateUs.Rate").Step(1);
        // The list still holds the mail from the first answer, so the latest entry is the one to
        // check.
        Assert.Equal("https", device.Opened[^1].Scheme);
        Assert.Equal(10, StorageController.Progress.EverRatedUs);
    }
}
