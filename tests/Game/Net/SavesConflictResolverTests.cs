using System.Text.Json.Nodes;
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
        Assert.Equal(expected, SavesConflictResolver.Decide(Save(level, coins), Save(levelThere, coinsThere)));
    }

    [Theory]
    [InlineData(12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(8, 100, ResolveResult.KeepLocalSaves)]
    public void Who_has_played_for_long_is_asked_though_his_other_game_is_better(int levelThere, int coinsThere, ResolveResult better)
    {
        using var host = new Host();
        SaveUserData here = Spin(Save(10, 500), 5), there = Spin(Save(levelThere, coinsThere), 5);
        Assert.Equal(better, SavesConflictResolver.Decide(here, there));
        Spin(better == ResolveResult.GetServerSaves ? here : there, 95);
        Assert.Null(SavesConflictResolver.Decide(here, there));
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
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, Read(second)));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(second, Read(left)));
        // More of the run whose save was left.
        Spin(first, 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, Read(first)));
        Assert.Null(SavesConflictResolver.Decide(Spin(Read(first), 50), Read(second)));
        for (int run = 0; run < 150; run++) second = Spin(Read(second), 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, second));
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
        run.progressData.UpdateSyncValue();
        var left = Spin(Read(run), 3);
        run.progressData.SetHiddenCurrency(100, SoftCurrencyType.Coins);
        Assert.Equal(expected, SavesConflictResolver.Decide(left, Read(Spin(run, spins))));
    }

    // It would find something played in each save.
    [Fact]
    public void A_later_build_may_know_another_currency()
    {
        using var host = new Host();
        Assert.DoesNotMatch(" 0$", Spin(Save(10, 500), 1).progressData.Moments.Had);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(1, true)]
    [InlineData(250, false)]
    public void What_he_has_given_up_does_not_come_back_by_itself(int runs, bool isOlder)
    {
        using var host = new Host();
        var begun = Save(10, 500);
        for (int run = 0; run < runs; run++) begun = Spin(Read(begun), 1);
        // He may also keep the game from before he went on elsewhere.
        SaveUserData here = isOlder ? begun : Spin(Read(begun), 1), there = Spin(Read(begun), 1), third = Read(here);
        there.progressData.HighestLevel = 12;
        here.Replace(there, isChosen: true);
        here = Read(here);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, Read(there)));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(Read(there), here));
        // Though he plays on there. Who has gone on from here at a third computer has given up nothing.
        Assert.Null(SavesConflictResolver.Decide(Read(here), Spin(Read(there), 1)));
        if (!isOlder) Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(Spin(third, 50), Read(here)));
    }

    [Fact]
    public void What_was_won_and_is_still_flying_counts()
    {
        using var host = new Host();
        SaveUserData here = Save(10, 500), there = Save(10, 5000);
        here.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500}"""));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(here, there));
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
        if (isCopied) (first.progressData.syncValue, second.progressData.syncValue) = ("1", "1");
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(second, Read(first)));
        second.Replace(Read(first));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, Read(Spin(second, 1))));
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
        Assert.Equal(expected, SavesConflictResolver.Decide(here, there));
    }

    // It still runs on the second of two computers, where he has played on.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_plays_in_turn_with_an_earlier_build_is_not_asked_and_loses_nothing_unasked(bool playsOnBoth)
    {
        using var host = new Host();
        var begun = Json(Save(10, 500));
        begun["Moments"] = null;
        begun["EarlierSyncValues"] = new JsonArray([.. Enumerable.Range(0, 200).Select(login => (JsonNode)$"a -{login}")]);
        HearOfCopy(begun, "a 5");
        var second = PlayWithEarlierBuild(begun, "b");
        // The better game would take the place of few moments.
        second["MaxMatch3Level"] = 11;
        var first = Read(playsOnBoth ? PlayWithEarlierBuild(begun, "a") : begun);
        first.ReadEarlierBuild();
        var copy = ReadCopy(second, date: 7);
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, copy));

        // The earlier build looks for the name of its copy in what has gone on from there.
        copy.Replace(first);
        copy.progressData.UpdateSyncValue();
        var sent = Json(Spin(copy, 40));
        Assert.Contains("b 7", sent["EarlierSyncValues"]!.AsArray().Select(static name => (string)name!));
        // He plays on there, and comes back.
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(copy, ReadCopy(PlayWithEarlierBuild(sent, "c"), date: 9)));
        // Or the second computer has this build, too, by then.
        HearOfCopy(second, "b 7");
        var updated = Read(playsOnBoth ? PlayWithEarlierBuild(second, "b") : second);
        updated.ReadEarlierBuild();
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(updated, Read(copy)));
    }

    [Fact]
    public void A_game_that_an_earlier_build_has_only_begun_gives_way_to_any_other()
    {
        using var host = new Host();
        var begun = Json(new());
        begun["Moments"] = null;
        HearOfCopy(begun, "a 5");
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(Spin(Save(1, 900), 1), ReadCopy(begun, date: 5)));
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("""{"":-2147483648,"a":2147483647,"b":2147483647}""")]
    public void Whatever_is_left_of_its_moments_a_damaged_copy_gives_way_to_no_new_game(string stretches)
    {
        using var host = new Host();
        var there = Json(Spin(Save(10, 500), 5));
        there["Moments"]!["Stretches"] = JsonNode.Parse(stretches);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(new(), ReadCopy(there, date: 5)));
    }

    // As another run, perhaps on another computer, has it.
    static SaveUserData Read(SaveUserData save) => FieldJson.Read<SaveUserData>($"{save}");

    static SaveUserData Read(JsonNode progress) => FieldJson.Read<SaveUserData>($$"""{"progressData":{{progress.ToJsonString()}}}""");

    static SaveUserData ReadCopy(JsonNode progress, long date) =>
        FieldJson.Read<SaveData>($$"""{"state":{"progressData":{{progress.ToJsonString()}}},"date":"{{date}}"}""").state!;

    static JsonNode Json(SaveUserData save) => JsonNode.Parse($"{save}")!["progressData"]!;

    // It leaves what it does not know as it was.
    static JsonNode PlayWithEarlierBuild(JsonNode progress, string syncValue)
    {
        var played = progress.DeepClone();
        (played["syncValue"], played["Spin"]) = (syncValue, (int)played["Spin"]! + 50);
        return played;
    }

    // The server has told the date of what an earlier build has sent.
    static void HearOfCopy(JsonNode progress, string name) => (progress["SavedIn"], progress["SavedAs"]) = (name, (string)Json(Read(progress))["SavedAs"]!);

    static SaveUserData Spin(SaveUserData save, int times)
    {
        for (int i = 0; i < times; i++)
        {
            save.progressData.Spin++;
            save.CountMoments();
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
