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
        Assert.Equal(expected, SavesConflictResolver.Decide(save, copy, date: 700));
        there.syncValue = "1";
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(save, copy, date: 700));
        // An older save that was brought back does not go on from it.
        here.LastSaveDate = 500;
        Assert.Equal(expected, SavesConflictResolver.Decide(save, copy, date: 700));
    }

    [Theory]
    [InlineData(12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(8, 100, ResolveResult.KeepLocalSaves)]
    public void Who_has_played_for_long_on_both_is_asked_though_one_game_is_better(int levelThere, int coinsThere, ResolveResult better)
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(levelThere, coinsThere);
        here.progressData.NoteSaved(500, SavesConflictResolver.WhatCounts(here));
        (here.progressData.Spin, there.progressData.Spin) = (100, 5);
        Assert.Equal(better, SavesConflictResolver.Decide(here, there, date: 600));
        there.progressData.Spin = 100;
        Assert.Null(SavesConflictResolver.Decide(here, there, date: 600));
        // Also where no server has seen the game here yet.
        (here.progressData.SavedAs, here.progressData.LastSaveDate) = ("", -1);
        Assert.Null(SavesConflictResolver.Decide(here, there, date: 600));
    }

    // After a while without a line: he plays on, and the server has answered nothing yet.
    [Fact]
    public void Whose_own_copy_is_on_the_server_is_not_asked_though_he_has_never_heard_of_it()
    {
        using var host = new Host();
        var here = Save(10, 500);
        (here.progressData.syncValue, here.progressData.deviceid) = ("1", AppUtils.GetDeviceId());
        here.progressData.NoteSaved(500, SavesConflictResolver.WhatCounts(here));
        here.progressData.Spin = 100;
        var there = FieldJson.Read<SaveUserData>($"{here}");
        here.progressData.Spin = 101;
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // His other computer still has the first build that noted earlier copies, and he has spent coins there.
    [Fact]
    public void Who_has_gone_on_in_an_earlier_build_is_not_asked()
    {
        using var host = new Host();
        var here = Save(10, 500);
        here.progressData.NoteSaved(500, SavesConflictResolver.WhatCounts(here));
        var there = FieldJson.Read<SaveUserData>(
            $$$"""{"progressData":{"MaxMatch3Level":10,"SavedIn":"another copy","EarlierSyncValues":["{{{here.progressData.SavedIn}}}"]}}""");
        there.progressData.SetHiddenCurrency(100, SoftCurrencyType.Coins);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // On his other computer he has taken the game from a friend's server back home, and spent coins there.
    [Fact]
    public void Who_has_gone_on_at_another_server_is_not_asked()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(10, 100);
        here.progressData.CopiesElsewhere["friend"] = [SavesConflictResolver.WhatCounts(here), "a copy"];
        here.progressData.NoteSaved(500, "8 0");
        (here.progressData.Spin, there.progressData.Spin, there.progressData.EarlierCopies) = (0, 100, ["a copy"]);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // His other computer is still on, and saves by itself.
    [Fact]
    public void What_he_has_just_given_up_does_not_come_back_unasked_before_the_server_has_heard_of_it()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(12, 5000);
        here.progressData.LastSaveDate = here.progressData.ChosenOver = 600;
        Assert.Null(SavesConflictResolver.Decide(here, there, date: 700));
        here.progressData.LastSaveDate = 650;
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(here, there, date: 700));
    }

    [Fact]
    public void What_was_won_and_is_still_flying_counts()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(10, 5000);
        here.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500}"""));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // As when a month ends in a game that was left on.
    [Fact]
    public void What_has_come_by_itself_and_waits_for_its_window_is_nothing_that_he_has_played()
    {
        using var host = new Host();
        var here = Save(10, 500);
        string before = SavesConflictResolver.WhatCounts(here);
        here.progressData.Deeds++;
        here.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500,"KeptFor":"a window"}"""));
        Assert.Equal(before, SavesConflictResolver.WhatCounts(here));
        here.progressData.PendingRewards[0].KeptFor = "";
        Assert.NotEqual(before, SavesConflictResolver.WhatCounts(here));
    }

    // By what was bought only here, and only in the copy.
    [Theory]
    [InlineData(12, "a chest", "", null)]
    [InlineData(8, "", "a chest", null)]
    [InlineData(12, "", "a chest", ResolveResult.GetServerSaves)]
    [InlineData(8, "a chest", "", ResolveResult.KeepLocalSaves)]
    public void Nobody_gives_up_unasked_what_he_has_paid_for(int levelThere, string boughtHere, string boughtThere, ResolveResult? expected)
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(levelThere, levelThere * 50);
        // The copy came from here, or so it seems.
        here.progressData.syncValue = there.progressData.syncValue = "1";
        there.progressData.deviceid = boughtThere == "" ? "another computer" : AppUtils.GetDeviceId();
        if (boughtHere != "") here.Part<IAPData>().transactions.Add(boughtHere);
        if (boughtThere != "") there.Part<IAPData>().transactions.Add(boughtThere);
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 700));
    }

    static SaveUserData Save(int level, int coins)
    {
        var save = new SaveUserData { progressData = { HighestLevel = level } };
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        return save;
    }
}
