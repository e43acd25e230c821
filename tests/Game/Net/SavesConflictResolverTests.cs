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
        // A year with almost three runs a day.
        for (int run = 0; run < 950; run++)
            second = Spin(Read(second), 1);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(left, second));
    }

    [Theory]
    [InlineData(true, ResolveResult.GetServerSaves)]
    [InlineData(false, null)]
    public void The_gift_for_signing_in_does_not_make_a_new_save_worth_a_question(bool hasSignedIn, ResolveResult? expected)
    {
        using var host = new Host();
        var local = new SaveUserData { progressData = { EverLoginToFacebook = hasSignedIn } };
        local.progressData.AddCurrency(ResourceManager.GetGameSettings().facebook_login_reward_coins, SoftCurrencyType.Coins);
        Assert.Equal(expected, SavesConflictResolver.Decide(local, Spin(Save(10, 500), 1)));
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
    [InlineData(1050, false)]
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

    /// <param name="haveBegunApart">Whether the player began a game on each computer before they signed in.</param>
    [Theory, InlineData(false), InlineData(true)]
    public void The_player_is_asked_again_after_opposite_choices_on_two_computers(bool haveBegunApart)
    {
        using var host = new Host();
        var begun = Spin(Save(10, 500), 1);
        SaveUserData first = Spin(Read(begun), 1),
            second = Spin(haveBegunApart ? Save(10, 500) : Read(begun), 1);
        second.progressData.HighestLevel = 12;
        var (local, server) = (Read(first), Read(second));
        local.TakePlaceOf(second, isChosen: true);
        server.TakePlaceOf(first, isChosen: true);
        Assert.Null(SavesConflictResolver.Decide(Read(local), Read(server)));
        Assert.Null(SavesConflictResolver.Decide(Spin(local, 1), Read(server)));
    }

    /// <param name="kept">How many stretches of play are kept by the build that has written the save.</param>
    [Theory, InlineData(PlayedMoments.MaxStretches), InlineData(200)]
    public void A_save_that_the_player_gave_up_many_runs_ago_is_replaced_without_a_question(int kept)
    {
        using var host = new Host();
        var begun = Spin(Save(10, 500), 50);
        SaveUserData local = Spin(Read(begun), 1),
            server = Spin(Read(begun), 1);
        server.progressData.HighestLevel = 12;
        local.TakePlaceOf(server, isChosen: true);
        for (int run = 0; run < kept + 50; run++)
            local = Spin(Read(local), 1);
        var moments = local.progressData.Moments;
        moments.Stretches = new(moments.Stretches.TakeLast(kept));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(Read(server), local));
    }

    [Fact]
    public void A_computer_whose_save_was_replaced_twice_elsewhere_takes_the_latest_one_without_a_question()
    {
        using var host = new Host();
        var begun = Spin(Save(10, 500), 1);
        SaveUserData first = Spin(Read(begun), 50),
            second = Spin(Read(begun), 60),
            third = Spin(Read(begun), 70);
        second.TakePlaceOf(first);
        third.TakePlaceOf(Read(second));
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(first, Read(third)));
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

    /// <summary>Both computers have loaded the save of a newer build, which knows one more currency.</summary>
    [Fact]
    public void A_save_from_another_build_counts_as_played_only_once_the_player_goes_on()
    {
        using var host = new Host();
        var newer = Json(Spin(Save(10, 5000), 5));
        newer["Moments"]!["Had"] += " Moons:3";
        var second = Read(newer);
        second.progressData.AddCurrency(-4000, SoftCurrencyType.Coins);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(Read(newer), Read(Spin(second, 50))));
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("""{"":-2147483648,"a":2147483647,"b":2147483647}""")]
    public void A_new_save_does_not_replace_a_server_copy_whose_play_history_is_corrupt(string stretches)
    {
        using var host = new Host();
        var server = Json(Spin(Save(10, 500), 5));
        server["Moments"]!["Stretches"] = JsonNode.Parse(stretches);
        Assert.Equal(ResolveResult.GetServerSaves, SavesConflictResolver.Decide(new(), Read(server)));
    }

    // Returns the save as another run or another computer would read it.
    static SaveUserData Read(SaveUserData save) => FieldJson.Read<SaveUserData>($"{save}");

    static SaveUserData Read(JsonNode progress) => FieldJson.Read<SaveUserData>($$"""{"progressData":{{progress.ToJsonString()}}}""");

    static JsonNode Json(SaveUserData save) => JsonNode.Parse($"{save}")!["progressData"]!;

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
