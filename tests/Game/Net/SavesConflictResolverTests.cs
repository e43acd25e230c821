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
    public void The_better_of_two_saves_wins_and_the_player_is_asked_if_neither_is_clearly_better(
        int level,
        int coins,
        int serverLevel,
        int serverCoins,
        ResolveResult? expected
    )
    {
        using var host = new Host();
        Assert.Equal(expected, SavesConflictResolver.Decide(Save(level, coins), Save(serverLevel, serverCoins)));
    }

    [Theory]
    [InlineData(12, 5000, ResolveResult.GetServerSaves)]
    [InlineData(8, 100, ResolveResult.KeepLocalSaves)]
    public void The_player_is_asked_before_a_better_save_replaces_one_with_much_play(int serverLevel, int serverCoins, ResolveResult better)
    {
        using var host = new Host();
        SaveUserData local = Spin(Save(10, 500), 5),
            server = Spin(Save(serverLevel, serverCoins), 5);
        Assert.Equal(better, SavesConflictResolver.Decide(local, server));
        Spin(better == ResolveResult.GetServerSaves ? local : server, 95);
        Assert.Null(SavesConflictResolver.Decide(local, server));
    }

    // One save continues the other: after more play, after a power loss, or after play on another computer and back.
    [Fact]
    public void A_save_that_continues_the_other_wins_without_a_question()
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
        // The first run has gone on since its save was copied.
        Spin(first, 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, Read(first)));
        Assert.Null(SavesConflictResolver.Decide(Spin(Read(first), 50), Read(second)));
        for (int run = 0; run < 150; run++)
            second = Spin(Read(second), 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, second));
    }

    // A server that was restored from a backup may give the same player another account.
    [Fact]
    public void Of_two_accounts_the_local_save_is_kept_without_a_question_only_if_it_continues_the_other()
    {
        using var host = new Host();
        var first = Spin(Save(10, 500), 1);
        var next = Spin(Read(first), 1);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.ChooseAfterSignIn(next, Read(first)));
        Assert.Null(SavesConflictResolver.ChooseAfterSignIn(first, Read(next)));
    }

    // The local save lacks the end of a run, after a power loss or because it was restored from a backup. The player has played on with this save.
    [Theory]
    [InlineData(10, ResolveResult.KeepLocalSaves)]
    [InlineData(500, null)]
    public void Play_continued_after_losing_recent_progress_is_kept_unless_much_was_lost(int spins, ResolveResult? expected)
    {
        using var host = new Host();
        var run = Spin(Save(10, 500), 5);
        run.progressData.UpdateSyncValue();
        var left = Spin(Read(run), 3);
        run.progressData.SetHiddenCurrency(100, SoftCurrencyType.Coins);
        Assert.Equal(expected, SavesConflictResolver.Decide(left, Read(Spin(run, spins))));
    }

    // Currencies with an amount of 0 must be left out of the list. Otherwise a build with one more currency would find new play in every save.
    [Fact]
    public void A_currency_added_by_a_later_build_does_not_make_a_save_count_as_played()
    {
        using var host = new Host();
        Assert.DoesNotContain(":0", Spin(Save(10, 500), 1).progressData.Moments.Had);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(1, true)]
    [InlineData(250, false)]
    public void A_save_that_the_player_has_given_up_does_not_return_without_a_question(int runs, bool isOlder)
    {
        using var host = new Host();
        var begun = Save(10, 500);
        for (int run = 0; run < runs; run++)
            begun = Spin(Read(begun), 1);
        // The player may also keep the older save, from before they went on elsewhere.
        SaveUserData local = isOlder ? begun : Spin(Read(begun), 1),
            server = Spin(Read(begun), 1),
            third = Read(local);
        server.progressData.HighestLevel = 12;
        local.TakePlaceOf(server, isChosen: true);
        local = Read(local);
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(local, Read(server)));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(Read(server), local));
        // A player who plays on with the save that they gave up is asked. A third computer that continues the kept save has given up nothing.
        Assert.Null(SavesConflictResolver.Decide(Read(local), Spin(Read(server), 1)));
        if (!isOlder)
            Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(Spin(third, 50), Read(local)));
    }

    [Fact]
    public void Rewards_not_yet_paid_out_count_when_saves_are_compared()
    {
        using var host = new Host();
        SaveUserData local = Save(10, 500),
            server = Save(10, 5000);
        local.progressData.PendingRewards.Add(FieldJson.Read<PendingReward>("""{"goods":"coins","left":4500}"""));
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(local, server));
    }

    // Each computer has won something different. If isCopied, both saves also seem to come from one computer, because the data folder was copied while the
    // game ran.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Two_computers_end_up_with_the_same_save_even_if_neither_is_better(bool isCopied)
    {
        using var host = new Host();
        var first = Spin(Save(10, 500), 2);
        var second = Spin(Read(first), 1);
        Spin(first, 1);
        second.progressData.AddCurrency(1, SoftCurrencyType.Keys);
        if (isCopied)
            (first.progressData.syncValue, second.progressData.syncValue) = ("1", "1");
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(second, Read(first)));
        second.TakePlaceOf(Read(first));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, Read(Spin(second, 1))));
    }

    // The purchases are those that only the local save or only the server's copy has.
    [Theory]
    [InlineData(12, "a chest", "", null)]
    [InlineData(8, "", "a chest", null)]
    [InlineData(12, "", "a chest", ResolveResult.GetServerSaves)]
    [InlineData(8, "a chest", "", ResolveResult.KeepLocalSaves)]
    [InlineData(10, "a chest", "the same once more", null)]
    public void A_save_with_a_purchase_that_the_other_lacks_is_not_replaced_without_a_question(
        int serverLevel,
        string boughtLocally,
        string boughtOnServer,
        ResolveResult? expected
    )
    {
        using var host = new Host();
        SaveUserData local = Save(10, 500),
            server = Save(serverLevel, serverLevel * 50);
        if (boughtLocally != "")
            local.Part<IAPData>().transactions.Add(boughtLocally);
        if (boughtOnServer != "")
            server.Part<IAPData>().transactions.Add(boughtOnServer);
        Assert.Equal(expected, SavesConflictResolver.Decide(local, server));
    }

    // The second of the player's two computers still has an earlier build, and was played last.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Playing_in_turn_with_an_earlier_build_leads_to_a_question_only_if_both_were_played(bool playsOnBoth)
    {
        using var host = new Host();
        var begun = Json(Save(10, 500));
        begun["Moments"] = null;
        begun["EarlierSyncValues"] = new JsonArray([.. Enumerable.Range(0, 200).Select(login => (JsonNode)$"a -{login}")]);
        NameAfterCopy(begun, "a 5");
        var second = PlayWithEarlierBuild(begun, "b");
        // With its higher level this save would win without a question if little had been played on the other.
        second["MaxMatch3Level"] = 11;
        var first = Read(playsOnBoth ? PlayWithEarlierBuild(begun, "a") : begun);
        first.AddEarlierBuildHistory();
        var copy = ReadCopy(second, date: 7);
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, copy));

        // The earlier build recognises a save that continues its own by finding the name of its copy in this list.
        copy.TakePlaceOf(first);
        copy.progressData.UpdateSyncValue();
        var sent = Json(Spin(copy, 40));
        Assert.Contains("b 7", sent["EarlierSyncValues"]!.AsArray().Select(static name => (string)name!));
        // The player continues with the earlier build and then returns to this one.
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(copy, ReadCopy(PlayWithEarlierBuild(sent, "c"), date: 9)));
        // The other possibility: the second computer has been updated to this build before it loads the copy.
        NameAfterCopy(second, "b 7");
        var updated = Read(playsOnBoth ? PlayWithEarlierBuild(second, "b") : second);
        updated.AddEarlierBuildHistory();
        Assert.Equal(playsOnBoth ? null : ResolveResult.GetServerSaves, SavesConflictResolver.Decide(updated, Read(copy)));
    }

    [Fact]
    public void An_unplayed_save_of_an_earlier_build_loses_to_any_played_save()
    {
        using var host = new Host();
        var begun = Json(new());
        begun["Moments"] = null;
        NameAfterCopy(begun, "a 5");
        Assert.Equal(ResolveResult.KeepLocalSaves, SavesConflictResolver.Decide(Spin(Save(1, 900), 1), ReadCopy(begun, date: 5)));
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("""{"":-2147483648,"a":2147483647,"b":2147483647}""")]
    public void A_new_save_does_not_replace_a_server_copy_whose_play_history_is_corrupt(string stretches)
    {
        using var host = new Host();
        var server = Json(Spin(Save(10, 500), 5));
        server["Moments"]!["Stretches"] = JsonNode.Parse(stretches);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(new(), ReadCopy(server, date: 5)));
    }

    // Returns the save as another run or another computer would read it.
    static SaveUserData Read(SaveUserData save) => FieldJson.Read<SaveUserData>($"{save}");

    static SaveUserData Read(JsonNode progress) => FieldJson.Read<SaveUserData>($$"""{"progressData":{{progress.ToJsonString()}}}""");

    static SaveUserData ReadCopy(JsonNode progress, long date) =>
        FieldJson.Read<SaveData>($$"""{"state":{"progressData":{{progress.ToJsonString()}}},"date":"{{date}}"}""").state!;

    static JsonNode Json(SaveUserData save) => JsonNode.Parse($"{save}")!["progressData"]!;

    // An earlier build keeps the fields that it does not know as they were.
    static JsonNode PlayWithEarlierBuild(JsonNode progress, string syncValue)
    {
        var played = progress.DeepClone();
        (played["syncValue"], played["Spin"]) = (syncValue, (int)played["Spin"]! + 50);
        return played;
    }

    // An earlier build names its save after the date that the server has returned for the upload.
    static void NameAfterCopy(JsonNode progress, string name) => (progress["SavedIn"], progress["SavedAs"]) = (name, (string)Json(Read(progress))["SavedAs"]!);

    static SaveUserData Spin(SaveUserData save, int times)
    {
        for (int i = 0; i < times; i++)
        {
            save.progressData.Spin++;
            save.UpdateMoments();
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
