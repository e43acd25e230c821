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
        SaveUserData save = Save(level, coins), copy = Save(levelThere, coinsThere);
        var (here, there) = (save.progressData, copy.progressData);
        (here.syncValue, there.deviceid) = ("1", "another computer");
        Assert.Equal(expected, SavesConflictResolver.Decide(save, copy, date: 600));

        // What this computer sent earlier never takes the place of what was played since.
        here.LastSaveDate = 600;
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(save, copy, date: 600));
        (there.deviceid, there.LastSaveDate) = (AppUtils.GetDeviceId(), 600);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(save, copy, date: 700));
        // An older save that was brought back does not go on from it.
        here.LastSaveDate = 500;
        Assert.Equal(expected, SavesConflictResolver.Decide(save, copy, date: 700));
    }

    // By what only the save here, and only the copy, has: a purchase, or a gift of the server.
    [Theory]
    [InlineData(12, "paid", "", 0, 0, null)]
    [InlineData(8, "", "paid", 0, 0, null)]
    [InlineData(8, "", "", 5, 6, null)]
    [InlineData(12, "", "paid", 0, 0, ResolveResult.GetServerSaves)]
    [InlineData(8, "paid", "", 0, 0, ResolveResult.KeepLocalSaves)]
    [InlineData(12, "", "", 6, 5, ResolveResult.GetServerSaves)]     // the server gives it again
    public void Nothing_that_comes_only_once_is_given_up_unasked(int levelThere, string paidHere, string paidThere, int grantHere, int grantThere, ResolveResult? expected)
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(levelThere, levelThere * 50);
        (here.progressData.syncValue, there.progressData.deviceid) = ("1", AppUtils.GetDeviceId());
        (here.progressData.LastGrant, there.progressData.LastGrant) = (grantHere, grantThere);
        if (paidHere != "") here.Part<IAPData>().transactions.Add(paidHere);
        if (paidThere != "") there.Part<IAPData>().transactions.Add(paidThere);
        here.progressData.LastSaveDate = 500;
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 700));
    }

    static SaveUserData Save(int level, int coins)
    {
        var save = new SaveUserData { progressData = { HighestLevel = level } };
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        return save;
    }
}
