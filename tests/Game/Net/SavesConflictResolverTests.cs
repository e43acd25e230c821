using Hopreel.Game.Net;

namespace Hopreel.Tests.Game.Net;

public class SavesConflictResolverTests
{
    [Theory]
    [InlineData(10, 4000, 12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(10, 500, 10, 5000, ResolveResult.GetServerSaves)]
    [InlineData(10, 500, 8, 1400, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 500, 12, 100, ResolveResult.GetServerSaves)]
    [InlineData(10, 500, 10, 500, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 9000, 8, 100, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 9000, 10, 100, null)]
    [InlineData(10, 500, 8, 2000, null)]
    public void Two_saves_that_differ_are_decided_for_the_better_one_or_by_the_player(
        int level, int coins, int levelThere, int coinsThere, ResolveResult? expected)
    {
        using var host = new Host();
        ProgressData here = Progress(level, coins, time: 1000), there = Progress(levelThere, coinsThere, time: 500);
        (here.syncValue, there.deviceid) = ("1", "another computer");
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there));

        // What this computer sent earlier never takes the place of what was played since.
        there.deviceid = AppUtils.GetDeviceId();
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there));
        here.SaveTime = 400;
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there));
    }

    static ProgressData Progress(int level, int coins, int time)
    {
        var progress = new ProgressData { MaxMatch3Level = level, SaveTime = time };
        progress.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        return progress;
    }
}
