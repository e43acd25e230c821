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

    [Theory]
    [InlineData(-3600, 0)]
    [InlineData(-10, 9_000_000_000)]       // the computer has set its own clock right
    public void A_clock_set_back_ends_what_was_bought_for_a_time(int secondsLater, long finish)
    {
        progress.SaveTime = App.Clock.UtcSeconds - secondsLater;
        progress.InfinityLivesFinishTime = progress.InfinityDoubleCollectFinishTime[1] = 9_000_000_000;
        progress.NextHeartRecoveryTime = 5;
        progress.Apply();
        Assert.Equal((finish, finish, 5), (progress.InfinityLivesFinishTime, progress.InfinityDoubleCollectFinishTime[1], progress.NextHeartRecoveryTime));
    }

    [Fact]
    public void Values_that_no_game_writes_lock_nothing_and_stop_no_timer()
    {
        var strange = FieldJson.Read<ProgressData>("""
            {"Hearts":-2000000000,"MaxMatch3Level":-1,"InfinityTimedBoosterFinishTime":[],"InfinityDoubleCollectStartTime":[1],
             "Boosters":[],"Currencys":[null,{"type":1,"value":-5},{"type":77,"value":9}]}
            """);
        Assert.Equal((0, 1, 5, 2), (strange.Hearts, strange.HighestLevel, strange.InfinityTimedBoosterFinishTime.Length, strange.InfinityDoubleCollectStartTime.Length));
        Assert.Equal((0, 50, 1), (strange.Coins, strange.Carrots, strange.AddBooster(BoosterType.Bomb_Splash, 1)));
        Assert.Contains(strange.Currencys, stored => (int)stored.type == 77);
    }
}
