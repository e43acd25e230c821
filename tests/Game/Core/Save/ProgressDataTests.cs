namespace Hopreel.Tests.Game.Core.Save;

public sealed class ProgressDataTests : IDisposable
{
    readonly Host host = new();
    readonly ProgressData progress = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_full_purse_stays_full_and_a_debt_reads_as_nothing()
    {
        progress.AddCurrency(int.MaxValue, SoftCurrencyType.Coins);
        progress.AddCurrency(10, SoftCurrencyType.Coins);
        Assert.Equal(int.MaxValue, progress.Coins);
        progress.AddCurrency(-60, SoftCurrencyType.Carrot);
        Assert.Equal(0, progress.Carrots);
    }

    [Fact]
    public void Every_booster_can_be_added_and_unknown_ones_are_refused()
    {
        foreach (var type in Enum.GetValues<BoosterType>()) Assert.Equal(2, progress.AddBooster(type, 2));
        Assert.Equal(2, progress.GetBooster(BoosterType.Timed_Bonusx2));
        Assert.Equal(0, progress.AddBooster((BoosterType)99, 1));
        Assert.Equal(0, progress.GetBooster((BoosterType)(-1)));
    }

    // He had an hour left of one, another had ended a minute before, and the next heart was ten minutes away.
    [Theory]
    [InlineData(-7200, 3600, 600)]
    [InlineData(-500, 3600, 600)]
    [InlineData(500, 3100, 100)]
    [InlineData(7200, -3600, -6600)]
    public void A_clock_set_back_leaves_what_was_left_also_if_a_save_comes_first(int secondsLater, long left, long toHeart)
    {
        int now = App.Clock.UtcSeconds;
        progress.SaveTime = now - secondsLater;
        progress.InfinityLivesFinishTime = progress.InfinityDoubleCollectFinishTime[1] = progress.SaveTime + 3600;
        progress.InfinityTimedBoosterFinishTime[0] = progress.SaveTime - 60;
        progress.NextHeartRecoveryTime = progress.SaveTime + 600;
        for (int i = 0; i < 2; i++) progress.Update();
        Assert.Equal((left, left, toHeart), (progress.InfinityLivesFinishTime - now, progress.InfinityDoubleCollectFinishTime[1] - now, progress.NextHeartRecoveryTime - now));
        Assert.True(progress.InfinityTimedBoosterFinishTime[0] < now);
    }

    [Fact]
    public void Values_that_no_game_writes_lock_nothing_and_stop_no_timer()
    {
        var strange = FieldJson.Read<ProgressData>("""
            {"Hearts":-2000000000,"MaxMatch3Level":-1,"InfinityTimedBoosterFinishTime":[],"InfinityDoubleCollectStartTime":[1],
             "Boosters":[],"Currencys":[null,{"type":1,"value":-5},{"type":1,"value":8},{"type":77,"value":9}]}
            """);
        Assert.Equal((0, 1, 5, 2), (strange.Hearts, strange.HighestLevel, strange.InfinityTimedBoosterFinishTime.Length, strange.InfinityDoubleCollectStartTime.Length));
        Assert.Equal((0, 50, 1), (strange.Coins, strange.Carrots, strange.AddBooster(BoosterType.Bomb_Splash, 1)));
        Assert.Contains(strange.Currencys, stored => (int)stored.type == 77);
        Assert.Single(strange.Currencys, stored => stored.type == SoftCurrencyType.Carrot);
    }
}
