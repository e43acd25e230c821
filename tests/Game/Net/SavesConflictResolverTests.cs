using Hopreel.Game.Net;

namespace Hopreel.Tests.Game.Net;

public class SavesConflictResolverTests
{
    [Theory]
    [InlineData(10, 4000, 12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(10, 500, 10, 5000, null)]
    [InlineData(10, 500, 8, 1400, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 500, 12, 100, ResolveResult.GetServerSaves)]
    [InlineData(10, 500, 10, 500, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 9000, 8, 100, ResolveResult.KeepLocalSaves)]
    [InlineData(10, 9000, 10, 100, null)]
    [InlineData(10, 900, 10, 500, null)]
    [InlineData(10, 500, 8, 2000, null)]
    public void Two_saves_that_differ_are_decided_for_the_better_one_or_by_the_player(
        int level, int coins, int levelThere, int coinsThere, ResolveResult? expected)
    {
        using var host = new Host();
        ProgressData here = Progress(level, coins), there = Progress(levelThere, coinsThere);
        (here.syncValue, there.deviceid) = ("1", "another computer");
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 600));

        // What this computer sent earlier never takes the place of what was played since.
        here.LastSaveDate = 600;
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
        (there.deviceid, there.LastSaveDate) = (AppUtils.GetDeviceId(), 600);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 700));
        // An older save that was brought back does not go on from it.
        here.LastSaveDate = 500;
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 700));
    }

    static ProgressData Progress(int level, int coins)
    {
        var progress = new ProgressData { HighestLevel = level };
        progress.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        return progress;
    }
}
