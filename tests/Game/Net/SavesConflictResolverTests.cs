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
        SaveUserData here = Save(level, coins), there = Save(levelThere, coinsThere);
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 600));
        // What this computer sent earlier never takes the place of what was played since.
        here.progressData.LastSaveDate = 600;
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    [Theory]
    [InlineData(12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(8, 100, ResolveResult.KeepLocalSaves)]
    public void Who_has_played_for_long_on_both_is_asked_though_one_game_is_better(int levelThere, int coinsThere, ResolveResult better)
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(levelThere, coinsThere);
        Spin(here, 100);
        Spin(there, 5);
        Assert.Equal(better, SavesConflictResolver.Decide(here, there, date: 600));
        Spin(there, 95);
        Assert.Null(SavesConflictResolver.Decide(here, there, date: 600));
    }

    // The one has gone on from the other: by playing on, after a power cut, or elsewhere and back.
    [Fact]
    public void Who_has_one_game_is_not_asked_wherever_and_whenever_it_was_saved()
    {
        using var host = new Host();
        var first = Save(10, 500);
        Spin(first, 50);
        var left = Read(first);
        var second = Read(first);
        Spin(second, 50);
        second.progressData.SetHiddenCurrency(100, SoftCurrencyType.Coins);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, Read(second), date: 600));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(second, Read(left), date: 600));
        // More of the run whose save was left.
        Spin(first, 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, Read(first), date: 600));
        Assert.Null(SavesConflictResolver.Decide(Spin(Read(first), 50), Read(second), date: 600));
        for (int run = 0; run < 150; run++) second = Spin(Read(second), 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, second, date: 600));
    }

    // A server that was put back gives him another account.
    [Fact]
    public void Who_has_all_of_a_game_in_another_account_is_not_asked_and_nobody_else_leaves_his_own_unasked()
    {
        using var host = new Host();
        var first = Spin(Save(10, 500), 1);
        var next = Spin(Read(first), 1);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.ChooseBegun(next, Read(first)));
        Assert.Null(SavesConflictResolver.ChooseBegun(first, Read(next)));
    }

    // After a power cut, or as somebody has brought back what a backup had of a long run.
    [Theory]
    [InlineData(10, ResolveResult.KeepLocalSaves)]
    [InlineData(500, null)]
    public void Who_has_played_on_without_his_last_moments_goes_back_for_them_only_if_they_were_many(int spins, ResolveResult? expected)
    {
        using var host = new Host();
        var run = Spin(Save(10, 500), 5);
        run.progressData.deviceid = AppUtils.GetDeviceId();
        var left = Spin(Read(run), 3);
        run.progressData.SetHiddenCurrency(100, SoftCurrencyType.Coins);
        Assert.Equal(expected, SavesConflictResolver.Decide(left, Read(Spin(run, spins)), date: 600));
    }

    // It would find something played in each save.
    [Fact]
    public void A_later_build_may_know_another_currency()
    {
        using var host = new Host();
        Assert.DoesNotMatch(" 0$", Spin(Save(10, 500), 1).progressData.Moments.Had);
    }

    [Fact]
    public void What_he_has_given_up_does_not_come_back_by_itself_until_he_plays_on_there()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(12, 5000);
        here.NotePlay();
        there.NotePlay();
        here.progressData.Moments.GiveUp(there.progressData.Moments);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(there, here, date: 600));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(here, Spin(there, 1), date: 600));
    }

    [Fact]
    public void What_was_won_and_is_still_flying_counts()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(10, 5000);
        here.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500}"""));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // The data folder was copied while the game was on, so both seem to be one computer; or each has won something else.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Two_computers_come_to_the_same_game_though_neither_is_better(bool isCopied)
    {
        using var host = new Host();
        var first = Spin(Save(10, 500), 2);
        var second = Spin(Read(first), 1);
        Spin(first, 1);
        second.progressData.AddCurrency(1, SoftCurrencyType.Keys);
        second.NotePlay();
        foreach (var save in (SaveUserData[])[first, second]) save.progressData.deviceid = isCopied ? AppUtils.GetDeviceId() : "another computer";
        var choices = (SavesConflictResolver.Decide(Read(first), Read(second), date: 600), SavesConflictResolver.Decide(Read(second), Read(first), date: 600));
        Assert.True(choices is (ResolveResult.KeepLocalSaves, ResolveResult.GetServerSaves) or (ResolveResult.GetServerSaves, ResolveResult.KeepLocalSaves), $"{choices}");
    }

    // As when a month ends in a game that was left on.
    [Fact]
    public void What_has_come_by_itself_and_waits_for_its_window_is_nothing_that_he_has_played()
    {
        using var host = new Host();
        var here = Save(10, 500);
        here.NotePlay();
        string before = here.progressData.Moments.Had;
        here.progressData.Deeds++;
        here.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500,"KeptFor":"a window"}"""));
        here.NotePlay();
        Assert.Equal(before, here.progressData.Moments.Had);
        here.progressData.PendingRewards[0].KeptFor = "";
        here.NotePlay();
        Assert.NotEqual(before, here.progressData.Moments.Had);
    }

    // By what was bought only here, and only in the copy.
    [Theory]
    [InlineData(12, "a chest", "", null)]
    [InlineData(8, "", "a chest", null)]
    [InlineData(12, "", "a chest", ResolveResult.GetServerSaves)]
    [InlineData(8, "a chest", "", ResolveResult.KeepLocalSaves)]
    [InlineData(10, "a chest", "the same once more", null)]
    public void Nobody_gives_up_unasked_what_he_has_paid_for(int levelThere, string boughtHere, string boughtThere, ResolveResult? expected)
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(levelThere, levelThere * 50);
        if (boughtHere != "") here.Part<IAPData>().transactions.Add(boughtHere);
        if (boughtThere != "") there.Part<IAPData>().transactions.Add(boughtThere);
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there, date: 700));
    }

    // An earlier build names its copies, and still runs on the second of two computers, where he has played on.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_plays_in_turn_with_an_earlier_build_is_not_asked_and_loses_nothing_unasked(bool playsOnBoth)
    {
        using var host = new Host();
        var first = Save(10, 500);
        first.progressData.EarlierCopies = [.. Enumerable.Range(0, 200).Select(login => $"{login}")];
        LeaveToEarlierBuild(first, "a 5");
        var second = Read(first);
        second.progressData.syncValue = "b";
        second.progressData.Spin += 50;
        // The better game would take the place of few moments.
        second.progressData.HighestLevel++;
        if (playsOnBoth) first.progressData.Spin += 50;
        first.NoteEarlierBuild();
        var copy = FieldJson.Read<SaveData>($$"""{"state":{{second}},"date":"7"}""").state!;
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, copy, date: 7));

        // The earlier build looks for the name of its copy in what has gone on from there.
        copy.progressData.NoteSaved(7);
        copy.progressData.UpdateSyncValue();
        Assert.Contains("b 7", copy.progressData.EarlierCopies);
        Spin(copy, 1);
        // He plays on there, and comes back.
        var back = Read(copy);
        LeaveToEarlierBuild(back, "b 8");
        back.progressData.syncValue = "c";
        back.progressData.Spin += 50;
        back.NoteEarlierBuild(copy: 9);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(copy, back, date: 9));
        // Or the second computer has this build, too, by then.
        LeaveToEarlierBuild(second, "b 7");
        if (playsOnBoth) second.progressData.SetHiddenCurrency(800, SoftCurrencyType.Coins);
        second.NoteEarlierBuild();
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(second, Read(copy), date: 8));
    }

    [Fact]
    public void A_game_that_an_earlier_build_has_only_begun_gives_way_to_any_other()
    {
        using var host = new Host();
        SaveUserData here = Spin(Save(1, 900), 1), there = new();
        LeaveToEarlierBuild(there, "a 5");
        there.NoteEarlierBuild(copy: 5);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 5));
    }

    [Fact]
    public void A_damaged_copy_is_compared_like_any_other()
    {
        using var host = new Host();
        SaveUserData here = Spin(Save(10, 500), 5), there = Save(8, 100);
        there.progressData.Moments = FieldJson.Read<PlayedMoments>($$"""{"Stretches":{"":{{int.MinValue}},"a":{{int.MaxValue}},"b":{{int.MaxValue}}},"Had":null}""");
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there, date: 600));
    }

    // As another run, perhaps on another computer, has it.
    static SaveUserData Read(SaveUserData save) => FieldJson.Read<SaveUserData>($"{save}");

    // It was sent as that copy.
    static void LeaveToEarlierBuild(SaveUserData save, string copy)
    {
        var progress = save.progressData;
        int[] counts = [progress.HighestLevel, progress.Spin, progress.Deeds, 0, .. Enum.GetValues<SoftCurrencyType>().Select(progress.GetOwned)];
        (progress.SavedIn, progress.SavedAs) = (copy, string.Join(' ', counts));
    }

    static SaveUserData Spin(SaveUserData save, int times)
    {
        for (int i = 0; i < times; i++)
        {
            save.progressData.Spin++;
            save.NotePlay();
        }
        return save;
    }

    static SaveUserData Save(int level, int coins)
    {
        var save = new SaveUserData { progressData = { HighestLevel = level } };
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        return save;
    }
}
