using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Analytics;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Tests.Game.Net;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Game.Analytics;

public sealed class AnalyticsTests : OnlineGameTest
{
    [Fact]
    public void Events_of_killed_runs_reach_the_server_in_order_and_exactly_once()
    {
        const int events = 1500;
        var random = new Random(1);
        string data = Path.Combine(folder, "0");
        for (int run = 1, told = 0; told < events; run++)
        {
            using var host = new Host(dataFolder: data);
            for (int until = Math.Min(events, told + random.Next(450)); told < until; told++)
                AnalyticsController.Track(new CoinsSpent(told, "test"));
            // The next run starts from a copy of the files as a kill leaves them.
            data = Path.Combine(folder, $"{run}");
            Directory.CreateDirectory(Path.Combine(data, "events"));
            foreach (string page in Directory.GetFiles(Path.Combine(host.App.Settings.DataFolder, "events")))
                File.Copy(page, Path.Combine(data, "events", Path.GetFileName(page)));
        }

        var connection = new FaultyConnection(seed: 1);
        using var game = GameHost.StartOnMap(data, prepare: () => UseServer(connection));
        for (int second = 0; Read("SELECT coalesce(max(number), 0) FROM event") is not [>= events]; second++)
        {
            Assert.True(second < 20_000, "the events never reached the server");
            game.App.Step(1);
        }
        Assert.Equal(Enumerable.Range(0, events), Read("SELECT content ->> 'amount' FROM event WHERE name = 'coins_spent' ORDER BY number"));
        Assert.Empty(game.Errors);

        // After the player's data has been removed, no events are left and no new ones are recorded.
        RemoveFromServer();
        AnalyticsController.Track(new CoinsSpent(1, "test"));
        GameHost.Game.RemoveData();
        AnalyticsController.Track(new CoinsSpent(2, "test"));
        Assert.Equal([0], Read("SELECT count(*) FROM event"));
        Assert.Empty(Directory.GetFiles(Path.Combine(data, "events")));
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("utm_source=google-play&utm_medium=organic", 1)]
    [InlineData("utm_source=google-play&utm_medium=(not%20set)", 1)]
    [InlineData("utm_source=apps.facebook.com&utm_campaign=autumn", 3)]
    [InlineData("utm_source=apps.facebook.com&gclid=CjwKEAjwxY", 0)]
    [InlineData("utm_source=letter&gclid", 0)]
    public void The_first_non_empty_install_referrer_is_reported(string referrer, int number)
    {
        using var game = GameHost.StartOnMap(folder);
        InstallReferrer.ReadReferrer(referrer);
        InstallReferrer.ReadReferrer("");
        Assert.Equal((number, referrer), Reported());
        if (referrer == "")
            return;
        InstallReferrer.ReadReferrer("utm_medium=organic&gclid=CjwKEAjwxY&utm_source=apps.facebook.com");
        Assert.Equal((number, referrer), Reported());

        static (int, string) Reported()
        {
            var start = new Balance();
            return (start.Source, start.Referrer);
        }
    }

    [Fact]
    public void Player_actions_are_recorded_and_each_milestone_only_once_per_player()
    {
        for (int visit = 1; visit <= 2; visit++)
        {
            using var game = GameHost.StartOnMap(folder);
            if (visit == 2)
            {
                game.Choose("Tab.Settings").Step(2);
                continue;
            }
            GameHost.Game.AddRewardCoins(199_000);
            game.Choose("HUD.Icon.Shop").Step(1).Tap("Shop.Goods").Step(1).Tap("Shop.CarrotBunch").Step(1);
            game.Press(Key.Escape).Step(1).Minimise();
        }
        string[] told =
        [
            .. ReadRecorded(folder, page: 1)
                .Select(happened =>
                    (string)happened["event"]! switch
                    {
                        "milestone_reached" => (string)happened["name"]!,
                        "click_event" => (string)happened["button"]!,
                        "coins_spent" => $"{happened["category"]} {happened["amount"]} of {(int)happened["coins"]! + (int)happened["amount"]!}",
                        "reward" => happened["gifts"]!.ToJsonString(),
                        var other => other,
                    }
                ),
        ];
        Assert.Equal(
            [
                "balance",
                "Registered",
                "HUD.Icon.Shop",
                "Shop.Goods",
                "Shop.CarrotBunch",
                "shop 45000 of 200000",
                "FirstCoinsSpent",
                """{"carrot":10}""",
                "window_closed",
                "machine_attempts",
                "app_pause",
            ],
            told
        );
        var second = ReadRecorded(folder, page: 2);
        Assert.DoesNotContain(second, happened => $"{happened["name"]}" == "Registered");
        // A window that is open when the game ends closes after the save was unloaded, but its event still has the player's figures.
        var closed = second.Last(happened => $"{happened["event"]}" == "window_closed");
        Assert.Equal("Settings 2 1 155000 60", $"{closed["name"]} {closed["visit"]} {closed["level"]} {closed["coins"]} {closed["carrots"]}");
    }

    [Fact]
    public void A_days_coins_are_recorded_once_it_is_over_and_funnel_events_only_for_new_players()
    {
        DateTimeOffset first = new(2030, 5, 8, 12, 0, 0, TimeSpan.Zero);
        foreach (int day in (int[])[0, 1, 1, 5])
        {
            using var game = GameHost.StartOnMap(folder, settings: usual => usual with { StartTime = first.AddDays(day) });
            AnalyticsController.Track(new FunnelEvent($"day {day}"));
            Assert.True(GameHost.Game.TrySpendCoins(100));
        }
        var told = Enumerable.Range(1, Directory.GetFiles(Path.Combine(folder, "events")).Length).SelectMany(page => ReadRecorded(folder, page));
        Assert.Equal(
            ["day 0", "2030-05-08 100 900", "day 1", "day 1", "2030-05-09 200 700"],
            told.Select(happened =>
                    (string)happened["event"]! switch
                    {
                        "funnel_event" => (string)happened["milestone"]!,
                        "coins_of_day" => $"{happened["day"]} {happened["spent"]} {happened["coins"]}",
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
        AnalyticsController.Track(new CoinsSpent(5, "test"));
        game.Close();
        await WaitUntil(() => Read("SELECT count(*) FROM event WHERE name = 'coins_spent'") is [1]);
    }

    [Fact]
    public void Events_are_kept_until_the_server_has_received_them()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection));
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        AnalyticsController.Track(new CoinsSpent(5, "test"));
        connection.IsCut = true;
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        connection.IsCut = false;
        game.WaitFor(() => Read("SELECT count(*) FROM event WHERE name = 'coins_spent'") is [1]);
    }

    // After a power loss, a line of the journal may contain anything.
    [Theory]
    [InlineData("7")]
    [InlineData("{\"id\":")]
    [InlineData("AAAA")] // cannot be decrypted
    public void A_corrupt_event_does_not_keep_later_events_from_the_server(string line)
    {
        Directory.CreateDirectory(Path.Combine(folder, "events"));
        // Earlier builds wrote events that were not encrypted.
        File.WriteAllText(Path.Combine(folder, "events", "1"), $"{line}\n{{\"id\":\"1\",\"event\":\"coins_spent\"}}\n");
        using var game = StartOnline(folder);
        AnalyticsController.Track(new CoinsSpent(5, "test"));
        for (int second = 0; Read("SELECT count(*) FROM event WHERE name = 'coins_spent'") is not [2]; second++)
        {
            Assert.True(second < 2000, "the events never reached the server");
            game.App.Step(1);
        }
        Assert.Empty(game.Errors);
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
            Assert.InRange(MachineStatistics.Instance.slotMachine.session, 60, 70);
        }
        Assert.Single(ReadRecorded(folder, page: 1), happened => $"{happened["event"]}" == "machine_attempts");
    }

    /// <summary>Reads a page of the events that the game has recorded in a data folder.</summary>
    internal static List<JsonObject> ReadRecorded(string data, int page)
    {
        // The encryption needs the settings of a running game.
        using var host = new Host();
        return [.. File.ReadLines(Path.Combine(data, "events", $"{page}")).Select(line => AnalyticsEvent.Decode(Encoding.ASCII.GetBytes(line))!)];
    }

    void RemoveFromServer() => Post("data.remove", login: LogInHere().Session).Wait();

    List<int> Read(string query)
    {
        using var records = new SqliteConnection($"Data Source={DatabaseFile};Mode=ReadOnly;Pooling=False");
        records.Open();
        using var rows = new SqliteCommand(query, records).ExecuteReader();
        var numbers = new List<int>();
        while (rows.Read())
            numbers.Add(rows.GetInt32(0));
        return numbers;
    }
}
