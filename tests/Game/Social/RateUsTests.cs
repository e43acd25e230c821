using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Sharing;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Social;

public sealed class RateUsTests : FolderTest
{
    [Fact]
    public void Who_comes_back_after_some_days_is_asked_when_he_has_played_and_won()
    {
        using (GameHost.StartOnMap(folder)) Win();
        using var game = GameHost.StartOnMap(folder, settings => settings with { Start = settings.Start.AddDays(4) });
        OwnPages.Name();
        Assert.False(UIRateUsPopup.IsGoodMoment(GameHost.Game));
        Win();
        Assert.True(UIRateUsPopup.IsGoodMoment(GameHost.Game));

        static void Win()
        {
            MachineStatistics.Instance!.slotMachine.spin = 80;
            MachineStatistics.Instance.OnBet(1, manual: true);
            MachineStatistics.Instance.OnSpinWinCoin(20);
        }
    }

    [Fact]
    public void Who_leaves_the_question_open_is_asked_three_times_some_days_apart_and_after_a_win()
    {
        using var game = GameHost.StartOnMap();
        OwnPages.Name();
        bool IsGoodMoment() => UIRateUsPopup.IsGoodMoment(GameHost.Game);
        MachineStatistics.Instance!.OnBet(1, manual: true);
        StorageController.Progress.Spin = 80;
        MachineStatistics.Instance.OnSpinWinCoin(20);
        Assert.False(IsGoodMoment());
        game.Skip(TimeSpan.FromDays(4));
        Assert.True(IsGoodMoment());
        MachineStatistics.Instance.OnSpinFailedCount();
        Assert.False(IsGoodMoment());
        MachineStatistics.Instance.OnSpinWinCoin(20);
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
    public void Who_likes_it_comes_to_the_page_for_stars_and_who_does_not_to_a_letter()
    {
        using var game = GameHost.StartOnMap();
        OwnPages.Name();
        var device = new FakeDevice();
        Device.Current = device;
        UIMainController.Open<UIRateUsPopup>();
        game.Step(1).Tap("RateUs.NotGood").Step(1);
        Assert.StartsWith("mailto:help@", Assert.Single(device.Opened).AbsoluteUri);
        Assert.False(game.IsOpen("RateUsPopup"));
        Assert.Equal(10, StorageController.Progress.EverRatedUs);

        UIMainController.Open<UIRateUsPopup>();
        game.Step(1).Tap("RateUs.Great").Step(2).Tap("RateUs.Rate").Step(1);
        Assert.Equal("https", device.Opened[^1].Scheme);
        Assert.Equal(10, StorageController.Progress.EverRatedUs);
    }
}
