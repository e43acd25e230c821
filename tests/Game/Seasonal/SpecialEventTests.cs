/*
 * Tests the timed events over their whole life: start, levels, gifts, end and next run. Start
 * replaces the event settings with one three-level event and sets the clock by days from noon on
 * 15 May. Games in one test share a folder, so a later game continues from what the earlier one
 * saved. ReachLevels supplies progress, and the tests then open the event through its icon and
 * compare currency, windows and saved progress.
 */
using System.Globalization;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Seasonal.TimedEvents;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class SpecialEventTests : FolderTest
{
    /// <summary>
    /// The same text is the title key in the event's look and the name by which Find locates its
    /// icon on the map.
    /// </summary>
    const string Icon = "Offer.Evening";

    /// <summary>
    /// Read again at each use, because each Start puts a new list in the settings and an item kept
    /// from an earlier game would be outdated.
    /// </summary>
    static SpecialEventItem Event => SpecialEventSettings.Current.items[0];

    // Starts the game this many days after noon on Wednesday, 15 May 2030.
    GameHost Start(double day, string start = "2030-05-15", string end = "2030-05-18", bool greets = false) =>
        GameHost.StartOnMap(
            folder,
            settings => settings with { StartTime = settings.StartTime.AddDays(day) },
            () =>
                SpecialEventSettings.Current.items = FieldJson.Read<List<SpecialEventItem>>(
                    $$"""
                    [{
                      "id": "evening", "start": "{{start}}", "end": "{{end}}", "look": { "titleTextKey": "{{Icon}}" },
                      "parts": [{ "is": "levels", "level": 3 }, { "is": "currency", "currencyType": "EventCup" }, { "is": "rewards", "rewards": [
                        { "level": 1, "pack": { "gifts": [{ "id": "EventCup", "amount": 5 }] } }, { "level": 2, "pack": { "gifts": [{ "id": "EventCup", "amount": 20 }] } },
                        { "level": 3, "pack": { "gifts": [{ "id": "EventCup", "amount": 100 }] } }] }]
                    }]
                    """
                ),
            greets
        );

    // Saves the new levels at once, like the slot machine.
    static void ReachLevels(int count)
    {
        // Events count the calls, not the level numbers: two calls of this method both begin at
        // level 2, and the progress still adds up.
        for (int i = 0; i < count; i++)
            GameHost.Game.InvokeLevelReached(2 + i);
        StorageController.Instance.SaveAll();
    }

    /// <summary>
    /// The new event takes index 0 and moves the others, so saved progress has to be matched by id
    /// and not by position. The clock stands at 25 December, 224 days after 15 May, while the
    /// lights event runs.
    /// </summary>
    [Fact]
    public void Gifts_earned_in_an_event_can_still_be_taken_when_a_bundle_adds_another_event()
    {
        using (var game = StartInDecember())
        {
            StorageController.Progress.HighestLevel = 6;
            game.Step();
            ReachLevels(1);
        }
        // The bundle is added in the prepare step of the second game, which loads the progress
        // that the first one saved.
        using var next = StartInDecember(() =>
            AssetBundlesLoader.Instance.AddLoadedBundle(
                "next",
                Bundles.Of(("settings/SpecialEventSettings.json", """{ "items": [{ "id": "next", "start": "2031-01-10" }] }"""))
            )
        );
        var items = SpecialEventSettings.Current.items;
        Assert.Equal("next", items[0].id);
        Assert.NotNull(SpecialEventsController.GetNextGift(items.Find(item => item.id == "lights")!));

        GameHost StartInDecember(Action? prepare = null) =>
            GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(224) }, prepare);
    }

    /// <summary>
    /// Follows one save through four starts. The gifts are 5, 20 and 100, so the balance goes from
    /// 5 to 25 to 125.
    /// </summary>
    [Fact]
    public void An_event_runs_on_its_dates_and_gives_each_earned_gift_once_even_after_its_end()
    {
        // This level is reached a day before the start and must not count, which is why the next
        // game begins at 0 / 3.
        using (var before = Start(-1))
        {
            Assert.Null(before.Find(Icon));
            ReachLevels(1);
        }
        using (var game = Start(0))
        {
            game.Choose(Icon).Step(2);
            Assert.Equal("0 / 3", game.Find("SpecialEventPopup")!.GetInChildren<KitBar>()!.Words.Text);
            game.Press(Key.Escape).Step(1);
            ReachLevels(2);
            game.Choose(Icon).Step(1);
            // The first gift box is open. The second one follows when the first one's gifts have landed.
            Assert.Equal(5, GameHost.Owned(SoftCurrencyType.EventCup));
            game.Press(Key.Escape).Step(3);
            Assert.Equal(25, GameHost.Owned(SoftCurrencyType.EventCup));
            game.Press(Key.Escape).Step(1).Press(Key.Escape).Step(1);
            // Earns the third gift but leaves it in the event, so that the next game has something
            // to give after the end.
            ReachLevels(1);
        }
        // 2.6 days after noon on 15 May is 02:24 on 18 May. The end date is therefore the moment
        // the event stops, not its last day.
        using (var game = Start(2.6))
        {
            // The event is over: new levels earn nothing, but gifts earned before can still be taken.
            ReachLevels(5);
            game.Choose(Icon).Step(1).Press(Key.Escape).Step(4);
            Assert.False(game.IsOpen("SpecialEventPopup"));
            // The last 100 bring 25 to 125. With nothing left to take, the icon goes too.
            Assert.Equal((125, null), (GameHost.Game.GetCurrency(SoftCurrencyType.EventCup), game.Find(Icon)));
            Assert.Empty(game.Errors);
        }
        // When the same event runs again, it starts from the beginning.
        using (var again = Start(30, "2030-06-14", "2030-06-16"))
        {
            Assert.NotNull(again.Find(Icon));
            // The id is the same but the dates are new, so the saved progress of the May run no
            // longer counts.
            Assert.Equal((0, null), (SpecialEventsController.GetProgress(Event)!.progress, SpecialEventsController.GetNextGift(Event)));
        }
    }

    /// <summary>
    /// The save says that the first gift is taken and the progress is 1. Further gifts then have to
    /// come from new days alone, since no level is reached in this test.
    /// </summary>
    [Fact]
    public void A_player_whose_levels_take_weeks_gets_one_gift_on_each_new_day_and_none_twice()
    {
        using (StartInDecember(0))
        {
            StorageController.Progress.HighestLevel = 45;
            // The saved start has to be that of the present run, otherwise the progress would
            // count as that of an older run and be dropped.
            int start = SpecialEventSettings.Current.items.Find(item => item.id == "lights")!.GetLatestRun(DateTimeUtils.GetCurrentTime()).Start;
            // Saves of older builds have no day.
            StorageController.Part<EventData>().events =
            [
                new()
                {
                    id = "lights",
                    started = true,
                    startDate = start,
                    progress = 1,
                    rewards = [1],
                },
            ];
            StorageController.Instance.SaveAll();
        }
        Assert.Equal((5, 0), TakeGifts(1));
        // 1.2 is less than five hours after the previous start and on the same date, 26 December,
        // so nothing new is due.
        Assert.Equal((0, 0), TakeGifts(1.2));
        Assert.Equal((0, 2000), TakeGifts(2));
        Assert.Equal((0, 0), TakeGifts(3));

        GameHost StartInDecember(double day) => GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(224 + day) });

        // Returns how many carrots and coins the event gives on that day.
        (int, int) TakeGifts(double day)
        {
            using var game = StartInDecember(day);
            // The balances are kept in the save from game to game, so only the difference tells
            // what this day gave.
            var (carrots, coins) = (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Coins));
            // Without an icon there is nothing to take, and the method returns zeros. Otherwise
            // the presses of Escape close what opens, with time between them for gifts to land.
            if (game.Find("Event.Lights") != null)
                game.Choose("Event.Lights").Step(4).Press(Key.Escape).Step(4).Press(Key.Escape).Step(4);
            return (GameHost.Owned(SoftCurrencyType.Carrot) - carrots, GameHost.Owned(SoftCurrencyType.Coins) - coins);
        }
    }

    /// <summary>
    /// The game starts at 21:36 on 14 May and skips 4.8 hours, to 02:24 on the first day. The
    /// announcement must neither return after a visit to the machine nor in a new game a day later.
    /// </summary>
    [Fact]
    public void The_start_of_an_event_is_announced_once_even_while_the_game_is_running()
    {
        using (var game = Start(-.6, greets: true))
        {
            game.Step(4);
            Assert.False(game.IsOpen("SpecialEventPopup"));
            game.Skip(TimeSpan.FromDays(.2)).Step(4);
            Assert.True(game.IsOpen("SpecialEventPopup"));
            game.Press(Key.Escape).Step(1);
            game.VisitMachine().Step(4);
            Assert.False(game.IsOpen("SpecialEventPopup"));
        }
        using var next = Start(1, greets: true);
        next.Step(4);
        Assert.False(next.IsOpen("SpecialEventPopup"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_player_can_read_about_a_new_event_before_a_gift_that_they_have_already_reached_opens(bool greets)
    {
        using var game = Start(0, greets: greets);
        ReachLevels(1);
        // With greetings the window opens by itself. Without them the player has to tap the icon,
        // and the same pause before the gift must apply.
        if (!greets)
            game.Choose(Icon);
        game.WaitFor(() => game.IsOpen("SpecialEventPopup")).Step(2);
        Assert.False(game.IsOpen("OpenGiftBoxPopup"));
        game.Step(3);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
    }

    [Fact]
    public void The_amount_of_an_events_currency_goes_up_when_a_gift_arrives()
    {
        using var game = Start(0);
        ReachLevels(1);
        game.Choose(Icon).Step(4).Press(Key.Escape).Step(4);
        // Closing the gift box returns to the event's window, whose counter has to show the 5 of
        // the first gift without being reopened.
        Assert.Equal("5", game.Find("SpecialEventPopup")!.GetInChildren<UICurrencyItem>()!.Words.Text);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_open_window_of_an_event_closes_when_the_event_ends()
    {
        using var game = Start(0);
        game.Choose(Icon).Step(4);
        Assert.True(game.IsOpen("SpecialEventPopup"));
        // Three days later it is noon on 18 May, twelve hours past the end.
        game.Skip(TimeSpan.FromDays(3)).Step(1);
        Assert.False(game.IsOpen("SpecialEventPopup"));
    }

    [Fact]
    public void An_event_disappears_once_all_its_gifts_are_taken()
    {
        using var game = Start(0);
        ReachLevels(3);
        game.Choose(Icon).Step(4);
        // Each Escape closes one gift box, and the pause lets the next one open: 5 + 20 + 100 =
        // 125.
        for (int i = 0; i < 3; i++)
            game.Press(Key.Escape).Step(3);
        game.Step(4);
        Assert.Equal(125, GameHost.Owned(SoftCurrencyType.EventCup));
        Assert.False(game.IsOpen("SpecialEventPopup"));
        Assert.Null(game.Find(Icon));
    }

    /// <summary>
    /// The latest run is the last one that has begun. On 19 December 2026 that is still the run of
    /// 2025, two days later it is the one of 2026, and on 5 January 2027 that one is still going.
    /// Outside the season, in June 2029, it is the finished run of 2028.
    /// </summary>
    [Theory]
    [InlineData("2026-12-19", 2025)]
    [InlineData("2026-12-21", 2026)]
    [InlineData("2027-01-05", 2026)]
    [InlineData("2029-06-01", 2028)]
    public void A_yearly_event_can_continue_into_the_next_year(string now, int year)
    {
        var item = new SpecialEventItem
        {
            start = new(2025, 12, 20),
            end = new(2026, 1, 7),
            yearly = true,
        };
        // The invariant culture makes the dates mean the same on computers with other regional
        // settings.
        var run = item.GetLatestRun(DateTimeUtils.DateTimeToUnixTime(DateTime.Parse(now, CultureInfo.InvariantCulture)));
        Assert.Equal((new(year, 12, 20), new(year + 1, 1, 7)), (DateTimeUtils.UnixTimeToDateTime(run.Start), DateTimeUtils.UnixTimeToDateTime(run.End)));
    }

    [Fact]
    public void Unclaimed_gifts_of_last_years_event_are_given_when_the_event_starts_again()
    {
        using (var game = Start(0))
            ReachLevels(3);
        // No icon is tapped here: the start itself has to hand over the old gifts before the
        // progress goes back to 0.
        using var again = Start(365, "2031-05-15", "2031-05-18");
        Assert.Equal(125, GameHost.Owned(SoftCurrencyType.EventCup));
        Assert.Equal(0, SpecialEventsController.GetProgress(Event)!.progress);
    }

    [Fact]
    public void The_texts_and_pictures_of_the_shipped_events_exist()
    {
        using var game = GameHost.StartOnMap();
        foreach (var look in SpecialEventSettings.Current.items.Select(item => item.look))
        {
            // The key is also the message, so a failure names the text that is missing.
            Assert.All((string[])[look.titleTextKey, look.descriptionTextKey], key => Assert.True(Language.Has(key), key));
            // Rigs are left out of the check, and the icon is checked along with the remaining
            // pictures.
            Assert.All(look.scene.Where(picture => !picture.rig).Select(picture => picture.name).Append(look.icon), name =>
                Assert.True(App.Art.Has(name), name)
            );
        }
    }
}
