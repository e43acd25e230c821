/*
 * Checks the tools for developers and testers: when they may open, test saves, date jumps, forced
 * symbols, the debug panel, the log file and the frame counter. Tests that involve windows or
 * saves play on a map, one of them with a server, while the others need only a bare Host and call
 * the tool directly. Stored saves and logs go to Data, a folder below the test's own one.
 */
using Hopreel.Game;
using Hopreel.Game.Developer;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Social.Mail;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Developer;

public sealed class DeveloperTests : OnlineGameTest
{
    string Data => Path.Combine(folder, "data");

    static GeneralSettings Settings => ResourceManager.GetGeneralSettings();

    [Theory]
    [InlineData(false, false, ServerEnvironment.Localhost, false)]
    [InlineData(true, false, ServerEnvironment.Localhost, true)]
    [InlineData(true, true, ServerEnvironment.Localhost, false)]
    [InlineData(true, false, ServerEnvironment.Production, false)]
    public void The_developer_tools_open_only_where_they_are_allowed_and_never_in_a_release_build(
        bool serverSays,
        bool isReleaseBuild,
        ServerEnvironment environment,
        bool opens
    )
    {
        using var game = GameHost.StartOnMap();
        (Settings.isReleaseBuild, Settings.environment) = (isReleaseBuild, environment);
        // Both server switches follow one value. Of the four cases only one opens the tools:
        // allowed by the server, no release build and not in production.
        Settings.serverDebugMode = Settings.serverGodFingerMode = serverSays;
        game.Choose("Tab.Settings");
        Assert.Equal((opens, opens), (game.Find("Test") != null, game.Find("ViewportDebugPanel") != null));
        // Opening the window from code bypasses the missing button, so the window itself has to
        // refuse.
        UIMainController.Open<TestPopup>();
        game.Step(1);
        Assert.Equal(opens, game.IsOpen("TestPopup"));
    }

    [Fact]
    public void A_test_save_replaces_the_servers_copy_after_confirmation_and_repeats_no_gift()
    {
        using var game = StartOnline(Data);
        game.WaitFor(() => CoinsOnServer() == 1000);
        SendGift();
        GameServer.Instance.PostAcceptMailAttachments(1);
        game.WaitFor(() => StorageController.Progress.LastGrant > 0);
        // This number records the accepted gift. The loaded test save has to take it over, as the
        // gift would otherwise count as not yet received.
        long grant = StorageController.Progress.LastGrant;
        ResourceManager.GetGeneralSettings().EnableDeveloperTools();
        UIMainController.Open<TestPopup>();
        game.Step(1);

        game.Choose("Load");
        game.Choose("Button.No");
        Assert.Equal(1, GameHost.Game.Level);
        game.Choose("Load");
        game.Tap("Button.Yes").Step(3);
        Assert.Equal((30, 250_000, grant), (GameHost.Game.Level, GameHost.Game.GetCoins(), StorageController.Progress.LastGrant));
        game.WaitFor(() => CoinsOnServer() == 250_000);
        // The coins are unchanged after the exchange with the server, so the gift was not added a
        // second time.
        Assert.Equal(250_000, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_stored_test_save_can_be_loaded_and_a_broken_one_changes_nothing()
    {
        using var game = GameHost.StartOnMap(Data);
        GameHost.Game.AddRewardCoins(234);
        string kept = TestSaves.StoreCurrent();
        TestSaves.SetLevel(20);
        game.Step(3);
        GameHost.Game.AddRewardCoins(1000);
        // This JSON is cut off in the middle. WriteAllText makes no folders, so the line relies on
        // "saves" being there already.
        File.WriteAllText(Path.Combine(Data, "saves", "broken.json"), "{ \"progressData\": {");
        Assert.False(TestSaves.Load("broken"));
        game.Step(3);
        // The 1000 + 234 coins stay when the level is set, and 1000 more make 2234. Level 20 goes
        // with 19 stars, and the failed load alters neither.
        Assert.Equal((20, 19, 2234), (GameHost.Game.Level, GameHost.Game.GetStars(), GameHost.Game.GetCoins()));
        Assert.InRange(new SlotLevel().Progress, 0, .001f);

        Assert.True(TestSaves.Load(kept));
        game.Step(3);
        Assert.Equal((1, 1234), (GameHost.Game.Level, GameHost.Game.GetCoins()));
    }

    [Fact]
    public void The_developer_tools_can_jump_to_another_day_and_the_date_returns_to_the_real_one()
    {
        using var game = GameHost.StartOnMap(settings: usual => usual with { StartTime = new(2030, 5, 15, 23, 0, 0, TimeSpan.FromHours(-7)) });
        ResourceManager.GetGeneralSettings().EnableDeveloperTools();
        UIMainController.Open<TestPopup>();
        game.Step(1);
        int day = DateTimeUtils.GetCurrentLocalDate0HourTimeUtc(),
            next = day,
            week = DateTimeUtils.GetCurrentWeekEndingTime();
        game.Tap("Next day");
        Assert.True(DateTimeUtils.TryStartNewDay(ref next));
        Assert.Equal(day + DateTimeUtils.SECONDS_IN_DAY, next);
        game.Tap("Next week");
        Assert.True(DateTimeUtils.TryStartNewWeek(ref week));
        StorageController.Instance.SaveAll();
        game.Skip(TimeSpan.FromDays(1));
        StorageController.Instance.SaveAll();
        // At 23:00 plus one real day, about 47 hours have passed since the midnight kept in day.
        // Had the jumps of a day and a week remained, the result would exceed two days.
        Assert.InRange(DateTimeUtils.GetCurrentLocalTime() - day, DateTimeUtils.SECONDS_IN_DAY, 2 * DateTimeUtils.SECONDS_IN_DAY);
    }

    [Theory]
    [InlineData(Symbols.Raid)]
    [InlineData(Symbols.Gold)]
    public void A_forced_symbol_appears_on_all_reels_in_every_spin(Symbols symbol)
    {
        using var host = new Host(HopreelGame.Register);
        DdaController.ForcedSymbol = symbol;
        // The forced symbol wins once in each of the 20 spins, hence an average of exactly 1.
        Assert.Equal(1, PayoutSimulation.Simulate(SlotMachineSettings.Default, spins: 20).LineRewardsPerSpin(symbol));
    }

    [Fact]
    public void The_debug_panel_shows_equal_messages_once_and_does_not_disturb_other_log_listeners()
    {
        using var host = new Host(DebugPanel.EnsureCreated);
        var (panel, others) = (DebugPanel.Instance, 0);
        App.Log.Written += (_, _, _) => others++;
        for (int i = 0; i < 3; i++)
            App.Log.Warn("the bear sleeps");
        App.Log.Error("the rabbit is gone");
        DebugPanel.Log("Speed", "Reels", 3);
        host.Step();
        Assert.Equal((1, 1, 1), (panel.CountOf(DebugPanel.Warning), panel.CountOf(DebugPanel.Error), panel.CountOf("Reels")));

        panel.IngorDefLog(true);
        App.Log.Warn("nobody minds");
        host.Step();
        Assert.Equal((0, 0, 1), (panel.CountOf(DebugPanel.Warning), panel.CountOf(DebugPanel.Error), panel.CountOf("Reels")));
        panel.Object.Active = false;
        App.Log.Warn("the bear is up");
        // 3 equal warnings, 1 error and the 2 later warnings make 6: the listener hears repeats,
        // messages the panel ignores and those written while it is inactive. DebugPanel.Log adds
        // none.
        Assert.Equal(6, others);
    }

    [Fact]
    public void The_log_file_of_a_crashed_run_is_kept_and_write_errors_do_no_harm()
    {
        string log = Path.Combine(Data, "Log.txt"),
            last = Path.Combine(Data, "LastLog.txt");
        using (new Host(dataFolder: Data))
        {
            Directory.CreateDirectory(Data);
            File.WriteAllText(last, "from an earlier run");
            LogFile.Start();
            App.Log.Warn("just before the crash");
        }
        using (new Host(dataFolder: Data))
        {
            LogFile.Start();
            Assert.Contains("just before the crash", File.ReadAllText(last));
            // A folder in place of the file makes writing fail. CreateDirectory would throw if the
            // file existed, so Start must leave no Log.txt until the first message.
            Directory.CreateDirectory(log);
            App.Log.Warn("nowhere to go");
            Directory.Delete(log);
            App.Log.Warn("there again");
            Assert.Contains("Warning: there again", File.ReadAllText(log));
            App.Log.Info("for nobody");
            LogFile.HasAllMessages = true;
            App.Log.Info("for testers");
            // 10 million characters are sent, far over the limit checked below, and the earlier
            // message for testers has to survive that.
            for (int i = 0; i < 100; i++)
                App.Log.Warn(new string('!', 100_000));
            string written = File.ReadAllText(log);
            Assert.DoesNotContain("for nobody", written);
            Assert.Contains("for testers", written);
            Assert.InRange(written.Length, 0, 2_000_000);
        }
    }

    [Fact]
    public void The_frame_rate_is_measured_in_real_time()
    {
        using var host = new Host();
        var counter = App.Root.Add(new FpsCounterC());
        // 31 calls span 30 intervals of .02 seconds, or .6 seconds: 50 frames a second at 20 ms
        // each. The times are passed in, so the host needs no steps.
        for (int i = 1; i <= 31; i++)
            counter.Count(i * .02);
        Assert.Equal("FPS - 50.00  20 ms", counter.GetInChildren<Label>()!.Text);
    }
}
