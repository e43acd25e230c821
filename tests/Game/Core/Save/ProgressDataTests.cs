/*
 * Checks ProgressData in memory, without a save file: balances, boosters, the correction of timers
 * and the repair of values read from JSON. xUnit creates the class anew for each test case, so no
 * case sees the balances of another, and Dispose closes the host when the case ends. The timer
 * test reads its time from App.Clock while that host is alive.
 */
namespace Hopreel.Tests.Game.Core.Save;

public sealed class ProgressDataTests : IDisposable
{
    readonly Host host = new();
    readonly ProgressData progress = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_balance_never_overflows_and_a_negative_one_reads_as_zero()
    {
        // Plain int addition would wrap from int.MaxValue to a large negative balance. The sum has
        // to stop at the maximum instead.
        progress.AddCurrency(int.MaxValue, SoftCurrencyType.Coins);
        progress.AddCurrency(10, SoftCurrencyType.Coins);
        Assert.Equal(int.MaxValue, progress.Coins);
        // Whether the carrots start at none or at the 50 of a new save, taking 60 goes below zero,
        // and the getter must report 0.
        progress.AddCurrency(-60, SoftCurrencyType.Carrot);
        Assert.Equal(0, progress.Carrots);
    }

    [Fact]
    public void Every_booster_can_be_added_and_unknown_boosters_are_rejected()
    {
        // The loop takes its values from the enum, so a booster added there later without a place
        // to store its count fails here.
        foreach (var type in Enum.GetValues<BoosterType>())
            Assert.Equal(2, progress.AddBooster(type, 2));
        Assert.Equal(2, progress.GetBooster(BoosterType.Timed_Bonusx2));
        Assert.Equal(0, progress.AddBooster((BoosterType)99, 1));
        Assert.Equal(0, progress.GetBooster((BoosterType)(-1)));
    }

    // At the time of the save two effects have an hour left, another ended a minute before, and the next heart is due in ten minutes.
    [Theory]
    [InlineData(-7200, 3600, 600)]
    [InlineData(-500, 3600, 600)]
    [InlineData(500, 3100, 100)]
    [InlineData(7200, -3600, -6600)]
    public void Timers_keep_their_remaining_time_when_the_clock_is_set_back_and_run_down_otherwise(int secondsLater, long left, long toHeart)
    {
        // With 500 the save is 500 seconds old: the effects end at now + 3100 and nothing may
        // move. With -7200 the save lies two hours ahead and the effects would end at now + 10800,
        // so Update has to move them back by 7200 to leave 3600.
        int now = App.Clock.UtcSeconds;
        progress.SaveTime = now - secondsLater;
        progress.InfinityLivesFinishTime = progress.InfinityDoubleCollectFinishTime[1] = progress.SaveTime + 3600;
        progress.InfinityTimedBoosterFinishTime[0] = progress.SaveTime - 60;
        progress.NextHeartRecoveryTime = progress.SaveTime + 600;
        // The second call shows that a correction is made once and not repeated on later updates.
        for (int i = 0; i < 2; i++)
            progress.Update();
        Assert.Equal(
            (left, left, toHeart),
            (progress.InfinityLivesFinishTime - now, progress.InfinityDoubleCollectFinishTime[1] - now, progress.NextHeartRecoveryTime - now)
        );
        // An effect that had ended must not come back: with -7200 it would otherwise end at now +
        // 7140.
        Assert.True(progress.InfinityTimedBoosterFinishTime[0] < now);
    }

    [Fact]
    public void Invalid_values_in_a_save_are_corrected_and_unknown_currencies_are_kept()
    {
        var strange = FieldJson.Read<ProgressData>(
            """
            {"Hearts":-2000000000,"MaxMatch3Level":-1,"InfinityTimedBoosterFinishTime":[],"InfinityDoubleCollectStartTime":[1],
             "Boosters":[],"Currencys":[null,{"type":1,"value":-5},{"type":1,"value":8},{"type":77,"value":9}]}
            """
        );
        // Arrays that are too short in the save are lengthened, here to 5 and 2 entries, because
        // other code reads them by index.
        Assert.Equal(
            (0, 1, 5, 2),
            (strange.Hearts, strange.HighestLevel, strange.InfinityTimedBoosterFinishTime.Length, strange.InfinityDoubleCollectStartTime.Length)
        );
        Assert.Equal((0, 50, 1), (strange.Coins, strange.Carrots, strange.AddBooster(BoosterType.Bomb_Splash, 1)));
        Assert.Contains(strange.Currencys, stored => (int)stored.type == 77);
        Assert.Single(strange.Currencys, stored => stored.type == SoftCurrencyType.Carrot);
    }
}
