/*
 * Follows the game's events from Track through the encrypted pages in the data folder to the
 * server's database. Tests of the upload connect a game to a server and move time on until a query
 * with Read finds the expected rows, because sending goes on in the background. Tests of the
 * recording let the game end and then decode its pages with ReadRecorded; each run writes a page
 * of its own, numbered from 1. OtherServerConnection stands between the game and the server to
 * imitate one that refuses some events.
 */
using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Ads;
using Hopreel.Game.Analytics;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Tests.Game.Net;
using Hopreel.Tests.Game.Social;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Game.Analytics;

public sealed class AnalyticsTests : OnlineGameTest
{
    /// <summary>Operators' reports find events and parameters by their names, so a changed line in events.txt breaks them.</summary>
    [Fact]
    public void Each_event_reaches_the_server_with_the_names_that_its_reports_know()
    {
        using var game = StartOnline(folder);
        Preferences.SetInt("firststart", App.Clock.UtcSeconds);
        // Replaces the number of a feature that the game can do without.
        AnalyticsController.MoreFigures.Supply("day", () => 2);
        (StorageController.Part<SlotsDataLT>().slotMachine, StorageController.Part<SlotsDataCurrentSession>().slotMachine) = (Count(from: 101), Count(from: 1));
        // The order matters: events.txt lists the events in the same order, and the wait below
        // relies on SendLives being the last.
        AnalyticsEvent[] all =
        [
            new FunnelEvent("Logo"),
            new FirstStart(),
            new Balance(),
            new AppPause(60),
            new ClickEvent(7, "Spin"),
            new WindowClosed("Settings", 5),
            new MilestoneReached(new() { name = "ThirdVisit", atLeast = 3 }),
            new StartBundlesLoading(100),
            new EndBundlesLoading(100, 130),
            new TryAgainBundlesLoading(),
            new Unsync(StorageController.Progress, new() { HighestLevel = 7 }, isDepositor: true),
            new PushPopup(accepted: true),
            new MachineSetup(),
            new MachineAttempts("SlotMachineSettings", MachineStatistics.ScreenClosed),
            new QuestComplete("Quest", 1),
            new DailyBonus(2),
            new Reward(5, "location", "Wheel", "carrot"),
            new Ad("RewardVideo", 3, "OnTurnplate", 1),
            new CoinsSpent(45_000, "shop", "Shop.CarrotBunch"),
            new CoinsOfDay(new(2030, 5, 14), 100),
            new CoinsReceived(500, "facebook", "bonus"),
            new BuyIAP("gold_1", .99f, wasDepositor: false, new("match3", "coin_turnplate_")),
            new BuyIAPFail("gold_1", .99f, "Cancelled", new()),
            new ConnectToFacebook(9, success: true, "GameUI"),
            new DisconnectFacebook(),
            new RateApp("settings"),
            new Invite(),
            new Share("sysShare", "NewHighCoins", "1"),
            new AskLives(1, 2),
            new SendLives(1, 2),
        ];
        // Counts the classes derived directly from AnalyticsEvent, so the test fails when a new
        // kind of event is added without an example in this list.
        Assert.Equal(typeof(AnalyticsEvent).Assembly.GetTypes().Count(type => type.BaseType == typeof(AnalyticsEvent)), all.Length);
        // Ids, player, device and versions differ between runs and computers, so fixed words
        // replace them before the comparison.
        string told = string.Concat(all.Select(happened => $"{happened}\n".Replace(happened.Id, "ID")))
            .Replace(AppUtils.GetUserTag(), "TAG")
            .Replace(AppUtils.GetDeviceId(), "DEVICE")
            .Replace(AppUtils.GetGameVersion(), "VERSION")
            .Replace(AppUtils.GetAppVersion(), "BUILD");
        string[] known = File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "events.txt"));
        // Compares line by line so that the message can give the text that events.txt needs. If
        // the file is too short, ElementAtOrDefault returns null and the same message appears.
        foreach (var (i, line) in told.TrimEnd().Split('\n').Index())
            Assert.True(line == known.ElementAtOrDefault(i), $"line {i + 1} of events.txt should be: {line}");

        foreach (var happened in all)
            AnalyticsController.Track(happened);
        // Events arrive in the order in which they were tracked, so once the last one is there,
        // the others must be too.
        StepUntil(game, () => Read("SELECT count(*) FROM event WHERE name = 'send_lives'") is [1]);
        Assert.Equal([all.Length], Read($"SELECT count(*) FROM event WHERE id IN ('{string.Join("','", all.Select(happened => happened.Id))}')"));
        // After a week in which only others have played, the player counts as away.
        clock.Now += TimeSpan.FromDays(8);
        UploadFromFriend();
        // Runs each query of the reports against the events just sent. The piece after the last
        // semicolon is no query and is dropped. An empty result would mean that a query no longer
        // finds its events.
        Assert.All(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "play.sql")).Split(';')[..^1], query => Assert.NotEmpty(Read(query)));
    }

    [Fact]
    public void Events_of_killed_runs_reach_the_server_in_order_and_exactly_once()
    {
        // Has to be a constant, because the pattern that waits for the events below compares with
        // it.
        const int events = 300;
        // The fixed seed gives the same lengths of runs each time, so a failure can be repeated.
        var random = new Random(1);
        string data = Path.Combine(folder, "0");
        for (int run = 1, told = 0; told < events; run++)
        {
            using var host = new Host(dataFolder: data);
            // Each run tracks from 0 to 89 further events and the last one stops at 300. The
            // number goes on from run to run, which lets the end of the test check the order
            // across them.
            for (int until = Math.Min(events, told + random.Next(90)); told < until; told++)
                AnalyticsController.Track(new WindowClosed("test", told));
            // The next run starts from a copy of the files as a kill leaves them.
            data = Path.Combine(folder, $"{run}");
            // The host is disposed at the end of the round, after the copy, so the copy lacks
            // anything that an orderly end would still write.
            Directory.CreateDirectory(Path.Combine(data, "events"));
            foreach (string page in Directory.GetFiles(Path.Combine(host.App.Settings.DataFolder, "events")))
                File.Copy(page, Path.Combine(data, "events", Path.GetFileName(page)));
        }

        // After a power loss, a line may contain anything. An earlier build wrote events in another form.
        string first = Path.Combine(data, "events", "1");
        // Puts a number, a word and an event in another form before the real lines of the first
        // page. They must be skipped without losing the events behind them.
        File.WriteAllText(first, $"7\nAAAA\n{{\"id\":\"1\",\"event\":\"coins_spent\"}}\n{File.ReadAllText(first)}");

        var connection = new FaultyConnection(seed: 1);
        using var game = GameHost.StartOnMap(data, prepare: () => UseServer(connection));
        // The game records events of its own as well, so the table may hold more than 300 rows.
        StepUntil(game, () => Read("SELECT count(*) FROM event") is [>= events]);
        // Equal only if the numbers 0 to 299 are all there, in order and once each. A lost or
        // repeated event would shift the rest of the list.
        Assert.Equal(Enumerable.Range(0, events), Read("SELECT content ->> 'seconds' FROM event WHERE content ->> 'name' = 'test' ORDER BY number"));
        Assert.Empty(game.Errors);

        // After the player's data has been removed, no events are left and no new ones are recorded.
        RemoveFromServer();
        // Tracked after the server has removed the player but before the game has, so this event
        // may already be waiting to be sent. It must not reach the table either.
        AnalyticsController.Track(new CoinsSpent(1, "test", ""));
        GameHost.Game.RemoveData();
        AnalyticsController.Track(new CoinsSpent(2, "test", ""));
        Assert.Equal([0], Read("SELECT count(*) FROM event"));
        Assert.Empty(Directory.GetFiles(Path.Combine(data, "events")));
    }

    /// <summary>
    /// The number is the source that the game works out from the referrer. The same address gives 3
    /// with a campaign but 0 with a gclid, and a referrer that names no campaign, or is empty,
    /// gives 1.
    /// </summary>
    [Theory]
    [InlineData("", 1)]
    [InlineData("utm_source=google-play&utm_medium=organic", 1)]
    [InlineData("utm_source=google-play&utm_medium=(not%20set)", 1)]
    [InlineData("utm_source=apps.facebook.com&utm_campaign=autumn", 3)]
    [InlineData("utm_source=apps.facebook.com&gclid=CjwKEAjwxY", 0)]
    [InlineData("utm_source=letter&utm_term=fair,rabbit&gclid", 0)]
    public void The_first_non_empty_install_referrer_is_reported(string referrer, int number)
    {
        using var game = GameHost.StartOnMap(folder);
        InstallReferrer.ReadReferrer(referrer);
        // An empty referrer must not replace one that was read before. The third one, with another
        // source, must not either; it is left out in the empty row, where it would rightly be
        // taken as the first.
        InstallReferrer.ReadReferrer("");
        if (referrer != "")
            InstallReferrer.ReadReferrer("utm_medium=organic&gclid=CjwKEAjwxY&utm_source=apps.facebook.com");
        var reported = ReadParameters(JsonNode.Parse($"{new Balance()}")!);
        // A comma separates the parameters of an event, so one inside the referrer has to be
        // written as %2C.
        Assert.Equal((referrer.Replace(",", "%2C"), $"{number}"), (reported["referrer"], reported["source"]));
    }

    [Fact]
    public void Player_actions_are_recorded_and_each_milestone_only_once_per_player()
    {
        for (int visit = 1; visit <= 2; visit++)
        {
            using var game = GameHost.StartOnMap(folder);
            if (visit == 2)
            {
                // The second visit ends with this window still open, which is the case checked at
                // the end of the test.
                game.Choose("Tab.Settings").Step(2);
                continue;
            }
            GameHost.Game.AddRewardCoins(199_000);
            game.Choose("HUD.Icon.Shop").Step(1).Tap("Shop.Goods").Step(1).Tap("Shop.CarrotBunch").Step(1);
            game.Press(Key.Escape).Step(1).Minimise();
        }
        // The whole page in order, so an event that is missing, extra or recorded twice fails the
        // test.
        Assert.Equal(
            "tutor_seq Registered balance click_event click_event click_event coins_spent FirstCoinsSpent reward window_closed machine_attempts click_event PauseUI",
            string.Join(' ', ReadRecorded(folder, page: 1).Select(happened => happened["eventname"]))
        );
        var second = ReadRecorded(folder, page: 2);
        // The player reached this milestone in the first visit, and the save remembers it.
        Assert.DoesNotContain(second, happened => happened["eventname"] == "Registered");
        // A window that is open when the game ends closes after the save was unloaded.
        Assert.Contains(second, happened => happened["eventname"] == "window_closed" && happened["name"] == "Settings");
    }

    [Fact]
    public void Purchases_and_gifts_are_reported_with_their_source()
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            // The visit says where the player came from. It has to stay with the purchase through
            // the windows in between.
            UIBankShopPopup.OpenAtCoins(new(ShopVisit.Wheel, "coin_turnplate_"));
            game.Step(3).Tap("coins_pouch").Step(1).Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            // The purchase has closed the shop, so a later one on the map does not count for the wheel.
            Assert.Equal(new(), IapController.Instance.CurrentVisit);
            UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
            game.Step(1).Tap("DailyAds.Watch").Step(11);
            // Gives the reward of a level without playing for it, as a third source beside the
            // purchase and the act.
            new SlotLevel().AddLevelProgress(hasWon: true, totalBet: 15);
        }
        var recorded = ReadRecorded(folder, page: 1);
        var purchase = Assert.Single(recorded, happened => happened["eventname"] == "BuyIAP");
        Assert.Equal(("match3", "1"), (purchase["source_type_id"], purchase["BtnGolds"]));
        Assert.Single(recorded, happened => happened.GetValueOrDefault("button") == "ShowAD");
        // The name of the visit ends with an underscore itself, and another one joins it to the
        // open windows, hence the two in a row.
        Assert.Equal("coin_turnplate__BankShopPopup|GameUI", purchase["source_id"]);
        // The first coins of this run are those of the purchase, and the balance in the event
        // already includes them.
        Assert.Equal("37000", recorded.Find(happened => happened["eventname"] == "coins_received")!["coins_balance"]);
        // One gift may report several goods, so repeated lines are merged. What is left is one
        // line per source, in the order in which they happened.
        Assert.Equal(
            ["iap coins_pouch", "iaa OnMapSceneDailyAds", "location Level"],
            recorded
                .Where(happened => happened["eventname"] is "coins_received" or "reward")
                .Select(happened => $"{happened["category_id"]} {happened.GetValueOrDefault("item_id") ?? happened["source_type_id"]}")
                .Distinct()
        );
    }

    /// <summary>New guests write their magic word twice.</summary>
    [Fact]
    public void Signing_in_for_the_first_time_is_reported_as_one_attempt()
    {
        using var game = StartOnline(folder);
        GuestBookTests.Sign(game, "Maple", "open sesame");
        // The coins for signing in are reported after the attempt itself, so when they have
        // arrived, no event of the attempt is still missing.
        StepUntil(game, () => Read("SELECT count(*) FROM event WHERE name = 'coins_received'") is [1]);
        // One beginning and one end. If each writing of the magic word counted as an attempt,
        // there would be more rows.
        Assert.Equal([0, 9], Read("SELECT content ->> 'phase' FROM event WHERE name = 'Connect_to_Facebook' ORDER BY number"));
    }

    [Fact]
    public void A_days_coins_are_recorded_once_it_is_over_and_funnel_events_only_for_new_players()
    {
        DateTimeOffset first = new(2030, 5, 8, 12, 0, 0, TimeSpan.Zero);
        // Days after the first visit. The player comes twice on day 1 and then stays away until
        // day 5.
        foreach (int day in (int[])[0, 1, 1, 5])
        {
            using var game = GameHost.StartOnMap(folder, settings: usual => usual with { StartTime = first.AddDays(day) });
            AnalyticsController.Track(new FunnelEvent($"day {day}"));
            Assert.True(GameHost.Game.TrySpendCoins(100));
        }
        // Day 0 is reported at the first visit of day 1: 1000 - 100 leaves 900. Both visits of day
        // 1 are reported together on day 5, with 200 spent and 700 left. Day 5 itself is not over,
        // and its funnel event is missing because the player is no longer new.
        Assert.Equal(
            ["day 0", "2030-05-08 100 900", "day 1", "day 1", "2030-05-09 200 700"],
            Enumerable
                .Range(1, Directory.GetFiles(Path.Combine(folder, "events")).Length)
                .SelectMany(page => ReadRecorded(folder, page))
                .Select(happened =>
                    happened["eventname"] switch
                    {
                        "funnel" => happened["milestone"],
                        "coins_of_day" => $"{happened["day"]} {happened["spent"]} {happened["left"]}",
                        _ => "",
                    }
                )
                .Where(line => line != "")
        );
    }

    [Fact]
    public async Task Events_reach_the_server_even_if_the_game_is_closed_at_once()
    {
        using var game = StartOnline(folder);
        // The game has begun to send the events of its start, and has the first answer.
        game.WaitFor(() => Read("SELECT count(*) FROM event") is [> 0]).Step(1);
        AnalyticsController.Track(new CoinsSpent(5, "test", ""));
        // No step lies between the event and the end of the game, so closing has to see to the
        // sending itself.
        game.Close();
        await WaitUntil(() => Read("SELECT count(*) FROM event WHERE name = 'coins_spent'") is [1]);
    }

    /// <summary>On a new computer, the server knows the player by another tag until they sign in.</summary>
    [Fact]
    public void Events_that_were_sent_when_the_game_was_minimised_count_once_even_if_the_player_signs_in_afterwards()
    {
        // Creates the guest on the first computer, so that signing in on the second one changes
        // the player's tag.
        using (var first = StartOnline(Path.Combine(folder, "first")))
            GuestBookTests.Sign(first, "Maple", "open sesame");
        using var game = StartOnline(Path.Combine(folder, "second"));
        // Two balance events mean that the second game has reached the server too, as each game
        // has sent one.
        game.WaitFor(() => Read("SELECT count(*) FROM event WHERE name = 'balance'") is [2]).Step(1);
        for (int i = 0; i < 20; i++)
            AnalyticsController.Track(new WindowClosed("test", i));
        // Minimising sends the 20 events under the tag that the player has before signing in.
        game.Minimise().Restore().Step();
        string before = AppUtils.GetUserTag();
        GuestBookTests.Sign(game, "Maple", "open sesame");
        AnalyticsController.Track(new WindowClosed("last", 1));
        game.WaitFor(() => Read("SELECT count(*) FROM event WHERE content ->> 'name' = 'last'") is [1]);
        // Makes sure that signing in did change the tag, since the count below would prove nothing
        // without that.
        Assert.NotEqual(before, AppUtils.GetUserTag());
        // If the game sent the events again under the new tag and the server took them for new
        // ones, there would be 40.
        Assert.Equal([20], Read("SELECT count(*) FROM event WHERE content ->> 'name' = 'test'"));
    }

    /// <summary>Another game server may refuse events that it does not know, and may count an event twice if it receives it twice.</summary>
    [Theory]
    [InlineData(HttpStatusCode.OK, """{"status":"error","gameErrorMessage":"unknown event"}""")]
    [InlineData(HttpStatusCode.OK, """{"status":"error"}""")]
    [InlineData(HttpStatusCode.BadRequest, "")]
    public void Another_kind_of_server_gets_each_event_once_even_if_it_refuses_some(HttpStatusCode status, string refusal)
    {
        List<string> received = [];
        for (int visit = 1; visit <= 3; visit++)
        {
            // A new connection for each visit, but the same list, so an event that one visit sends
            // and the next one repeats is found.
            using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(new OtherServerConnection("balance", received, status, refusal)));
            AnalyticsController.Track(new WindowClosed("test", visit));
            // The balance event at the start of a visit is refused. That the later event still
            // arrives shows that a refusal does not block the queue.
            game.WaitFor(() => received.Exists(request => request.Contains($"seconds:{visit}"))).Step(1);
            // The player leaves before the server has received the rest.
            for (int i = 0; i < 20; i++)
                AnalyticsController.Track(new WindowClosed("rest", i));
            // Ends the visit while events may still be on their way, the moment at which it is
            // hardest to know what the server has.
            game.Step(6).Minimise();
        }
        // Each event carries its own id, so two equal requests mean that one event was sent twice.
        Assert.Distinct(received);
    }

    [Fact]
    public void Many_events_that_another_kind_of_server_refuses_do_not_delay_others()
    {
        List<string> received = [];
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(new OtherServerConnection("window_closed", received)));
        // If the game paused or tried again after each refusal, these 50 would hold back the event
        // behind them for longer than the 120 seconds allowed below.
        for (int i = 0; i < 50; i++)
            AnalyticsController.Track(new WindowClosed("test", i));
        AnalyticsController.Track(new CoinsSpent(5, "test", ""));
        game.WaitFor(() => GameServer.Instance.IsOnline).Step(120);
        Assert.Contains(received, request => request.Contains("coins_spent:5"));
    }

    [Fact]
    public void A_visit_to_the_machine_counts_once()
    {
        using var game = GameHost.StartOnMap();
        game.VisitMachine().VisitMachine();
        Assert.Equal(2, MachineStatistics.Instance.slotMachine.machWakeupCount);
    }

    [Fact]
    public void Leaving_the_game_right_after_a_spin_ends_the_visit_to_the_machine_once()
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            game.Choose("Booth").Step(60).Tap("Spin").Step(3).Minimise().Idle(TimeSpan.FromMinutes(5));
            // The minute before the spin and the few seconds after it count, but not the five
            // minutes in which the game was minimised.
            Assert.InRange(MachineStatistics.Instance.slotMachine.session, 60, 70);
        }
        // Minimising has ended the visit, so the end of the game must not report it again.
        Assert.Single(ReadRecorded(folder, page: 1), happened => happened["eventname"] == "machine_attempts");
    }

    /// <summary>Reads a page of the events that the game has recorded in a data folder: the name and the parameters of each.</summary>
    internal static List<Dictionary<string, string>> ReadRecorded(string data, int page)
    {
        // The encryption needs the settings of a running game.
        using var host = new Host();
        // The list is filled before the method returns, while the host still runs. A lazy query
        // would decode the lines after the host has been disposed.
        return
        [
            .. File.ReadLines(Path.Combine(data, "events", $"{page}")).Select(line => ReadParameters(AnalyticsEvent.Decode(Encoding.ASCII.GetBytes(line))!)),
        ];
    }

    /// <summary>
    /// Joins the three maps, which are texts such as "name:test" and "seconds:3", and splits them
    /// again. An empty map leaves an empty piece, which is dropped. Each piece is split at its
    /// first colon only, so a value may contain colons.
    /// </summary>
    static Dictionary<string, string> ReadParameters(JsonNode happened) =>
        $"eventname:{happened["eventname"]},{happened["stringmap"]},{happened["longmap"]},{happened["doublemap"]}"
            .Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(parameter => parameter.Split(':', 2))
            .ToDictionary(parameter => parameter[0], parameter => parameter[1]);

    // Makes all counts different, so that they cannot be confused.
    static SSlotMachine Count(int from)
    {
        // Kept as an object because SetValue would change a boxed copy if SSlotMachine is a value
        // type. The fields get from + 1, from + 2 and so on, so starts of 1 and 101 keep two sets
        // apart while there are fewer than 100 fields.
        object counts = new SSlotMachine { machineVer = "1", session = from };
        foreach (var count in typeof(SSlotMachine).GetFields().Where(count => count.FieldType == typeof(int)))
            count.SetValue(counts, ++from);
        return (SSlotMachine)counts;
    }

    /// <param name="unknown">The name of the events that the server refuses.</param>
    /// <param name="received">Receives the requests that report all other events.</param>
    /// <param name="status">The status and the text of its refusals.</param>
    sealed class OtherServerConnection(
        string unknown,
        List<string> received,
        HttpStatusCode status = HttpStatusCode.OK,
        string refusal = """{"status":"error","gameErrorMessage":"unknown event"}"""
    ) : DelegatingHandler(new SocketsHttpHandler())
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // Everything but uploads of events, such as logging in, goes to the real test server.
            if (!request.RequestUri!.AbsolutePath.EndsWith("analytics.upload"))
                return await base.SendAsync(request, cancellation);
            string happened = await request.Content!.ReadAsStringAsync(cancellation);
            // Searches the raw text of the request, so it depends on the event being written
            // without spaces around the colon.
            bool isKnown = !happened.Contains($"\"eventname\":\"{unknown}\"");
            if (isKnown)
                lock (received)
                    received.Add(happened);
            return isKnown ? new() { Content = new StringContent("""{"status":"ok"}""") } : new(status) { Content = new StringContent(refusal) };
        }
    }

    /// <summary>
    /// Each try moves the game on by one second. The limit makes a lost event fail the test instead
    /// of letting it run forever.
    /// </summary>
    static void StepUntil(GameHost game, Func<bool> condition)
    {
        for (int second = 0; !condition(); second++)
        {
            Assert.True(second < 20_000, "the events never reached the server");
            game.App.Step(1);
        }
    }

    /// <summary>
    /// Any event will do: it shows the server that somebody else has played on the new day.
    /// </summary>
    void UploadFromFriend() => Post("analytics.upload", """{"eventname":"x"}""", LogIn("friend").Result.Session).Wait();

    void RemoveFromServer() => Post("data.remove", login: LogInHere().Session).Wait();

    // Returns the first column.
    List<int> Read(string query)
    {
        // Read-only, so that a test cannot change what the server stores, and without pooling, so
        // that the file is closed at once and the folder can be deleted afterwards.
        using var records = new SqliteConnection($"Data Source={DatabaseFile};Mode=ReadOnly;Pooling=False");
        records.Open();
        using var rows = new SqliteCommand(query, records).ExecuteReader();
        var numbers = new List<int>();
        // Text that is not a number becomes 0, so queries whose first column is a name or a day
        // still return one entry per row.
        while (rows.Read())
            numbers.Add(int.TryParse($"{rows[0]}", out int number) ? number : 0);
        return numbers;
    }
}
