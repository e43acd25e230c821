/*
 * Plays the daily quest in a running game and checks that collected symbols fill its steps and
 * that rewards survive crashes, restarts, other windows and wrong clocks. A test usually begins
 * with Start, adds symbols with Collect and lets time pass, often with Watch, before it compares
 * the quest controller, the bar's text and the player's coins and carrots. Collect changes only
 * the save, so the game has to be stepped before a symbol counts. A second start in the same test
 * loads what the first one saved.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Daily.Quests;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Tests.Game.Core.Content;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Daily;

public sealed class DailyQuestTests : FolderTest
{
    static DailyQuestController Quest => DailyQuestController.Instance;

    // Starts the game this many days after noon on Wednesday, 15 May 2030.
    GameHost Start(double day, string? data = null)
    {
        // Fractions of days work too: .01 is about 14 minutes and 2.6 leads to 02:24 on Saturday.
        // Without data the game uses the test's own folder, so a second Start continues the same
        // save.
        var game = GameHost.StartOnMap(data ?? folder, settings => settings with { StartTime = settings.StartTime.AddDays(day) });
        StorageController.Progress.HighestLevel = 2;
        return game;
    }

    static void Collect(int count) => StorageController.Part<DailyQuestData>().collected += count;

    static void Watch(GameHost game, float seconds)
    {
        for (float passed = 0; passed < seconds; passed += .5f)
        {
            game.TapAt(new(0, -690)).Step(.5f);
            if (game.IsOpen("LateRewardsPopup"))
                game.Press(Key.Escape);
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)] // the coins are flying
    [InlineData(4)] // the first step's gift is shown
    [InlineData(7)]
    public void Collected_symbols_fill_one_quest_step_after_another_even_after_a_crash(float secondsToKill)
    {
        // Not disposed before the second game starts, so the copied folder is that of a game which
        // had no chance to shut down in order.
        using var killed = Start(0);
        Collect(35);
        StorageController.Instance.SaveAll();
        killed.Step();
        Watch(killed, secondsToKill);

        using var game = Start(.01, CopyAfterKill(folder));
        Watch(game, 25);
        // The 35 symbols fill steps of 10 and 20 and leave 5 for the third. The rewards are 4
        // carrots and 400 coins on top of the 50 and 1000 at the start; a lost or repeated reward
        // would change the sums.
        Assert.Equal((1400, 54), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        Assert.Equal((2, 5), (Quest.CurrentStep, Quest.ShownCount));
        Assert.Equal("5 / 30", App.Root.Find("Quest")!.GetInChildren<KitBar>(includeInactive: true)!.Words.Text);
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void Small_quest_rewards_open_no_window_and_larger_ones_share_one_box()
    {
        using var game = Start(0);
        Collect(30);
        game.Step(12);
        Assert.Equal((1400, 54, false), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots(), game.IsOpen("OpenGiftBoxPopup")));

        Collect(30 + 70 + 110);
        game.StepUntil(() => game.IsOpen("OpenGiftBoxPopup")).TapAt(new(0, -690)).Step(1).TapAt(new(0, -690)).Step(1.5f);
        var gifts = game.Window("OpenGiftBoxPopup")!.GetAllInChildren<GoodsIcon>();
        Assert.Equal(["×11", "×900"], gifts.Select(icon => icon.GetInChildren<Label>()!.Text));
    }

    [Fact]
    public void A_new_player_sees_the_tooltip_about_quests_before_the_first_quest_fills()
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.HighestLevel = 2;
        Collect(5);
        // The tooltip must still be up after 4 seconds with no symbol counted; the 5 symbols
        // arrive only in the next 8.
        game.StepUntil(() => UIGameWindow.Instance!.GetInChildren<BubbleTip>() != null).Step(4);
        Assert.Equal((Language.Get("Tooltip.Quests"), 0), (UIGameWindow.Instance!.GetInChildren<BubbleTip>()?.GetInChildren<Label>()!.Text, Quest.ShownCount));
        game.Step(8);
        Assert.Equal(5, Quest.ShownCount);
    }

    [Fact]
    public void The_list_of_steps_counts_the_symbols_that_arrive_while_it_is_open()
    {
        using var game = Start(0);
        Collect(15);
        game.StepUntil(() => UIGameWindow.Instance!.IsFilling).Tap("Quest").Step(8);
        // The bars of later steps come first in the tree, so the reversed list begins with steps
        // one and two: 15 symbols are 10 and 5.
        Assert.Equal(["10 / 10", "5 / 20"], game.Window("DailyQuestPopup")!.GetAllInChildren<KitBar>().Select(bar => bar.Words.Text).Reverse().Take(2));
    }

    [Theory]
    [InlineData("Booth")]
    [InlineData("HUD.Icon.Shop")]
    public void Symbols_on_their_way_when_the_player_opens_another_window_fly_again_when_the_player_is_back(string opened)
    {
        using var game = Start(0);
        Collect(15);
        // Waiting for IsFilling makes sure that the window opens in mid-flight. While it is open
        // neither the count nor the carrots change, and the flight starts anew once it is closed.
        game.StepUntil(() => UIGameWindow.Instance!.IsFilling).Tap(opened).Step(8);
        Assert.Equal((0, 50), (Quest.ShownCount, GameHost.Game.getCarrots()));
        game.Press(Key.Escape).Step(8);
        Assert.Equal((1, 5, 54), (Quest.CurrentStep, Quest.ShownCount, GameHost.Game.getCarrots()));
    }

    [Fact]
    public void Switching_to_another_save_shows_the_quest_progress_of_that_save()
    {
        using var game = Start(0);
        // Taken as text before anything is collected, so later changes to the live save cannot
        // reach it.
        string other = $"{StorageController.Instance.data}";
        Collect(5);
        Watch(game, 5);
        Assert.Equal("5 / 10", Shown());
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>(other));
        game.WaitFor(() => UIGameWindow.IsMapVisible);
        Assert.Equal("0 / 10", Shown());

        static string Shown() => App.Root.Find("Quest")!.GetInChildren<KitBar>(includeInactive: true)!.Words.Text;
    }

    [Fact]
    public void Quest_symbols_do_not_fly_in_the_moment_between_two_windows()
    {
        using var game = Start(0);
        UIMainController.Open<UISettingsWindow>();
        UIMainController.Window<UIQuitGamePopup>().OpenWindowInQueue();
        Collect(5);
        // Escape closes the settings, and .4 seconds later the queued window is not open yet. The
        // map is free for this moment, but a flight begun now would be cut off by the next window.
        game.Step(1).Press(Key.Escape).Step(.4f);
        Assert.Equal((false, false), (game.IsOpen("QuitGamePopup"), UIGameWindow.Instance!.IsFilling));
        game.Step(1).Press(Key.Escape).Step(4);
        Assert.Equal(5, Quest.ShownCount);
    }

    [Fact]
    public void A_step_filled_just_before_the_quest_ends_is_rewarded_at_the_next_start()
    {
        using (Start(2))
        {
            // 12 symbols fill the first step of 10 on Friday, but the game is not stepped to show
            // it. The next start is on Saturday, when the 4 carrots are still paid and the 2 spare
            // symbols are not carried into the weekend quest.
            Collect(12);
            StorageController.Instance.SaveAll();
        }
        using var game = Start(2.6);
        string before = FieldJson.Write(StorageController.Instance.data.UpdateMoments().Stretches);
        Watch(game, 12);
        Assert.Equal(54, GameHost.Game.getCarrots());
        // Getting the reward does not count as playing.
        Assert.Equal(before, FieldJson.Write(StorageController.Instance.data.UpdateMoments().Stretches));
        Assert.Equal(("DailyQuest.WeekendTitle", 0, 0), (Quest.Preset.title, Quest.CurrentStep, Quest.ShownCount));
        Assert.Equal("0 / 12", App.Root.Find("Quest")!.GetInChildren<KitBar>(includeInactive: true)!.Words.Text);
    }

    [Fact]
    public void A_wrong_clock_at_one_start_does_not_reset_the_quest()
    {
        using (var game = Start(0))
        {
            Collect(5);
            Watch(game, 4);
        }
        // The clock first goes back 3000 days and then returns to 14:24 on the same Wednesday;
        // both starts must find the 5 symbols.
        foreach (double day in (double[])[-3000, .1])
        {
            using var game = Start(day);
            Assert.Equal((0, 5), (Quest.CurrentStep, Quest.ShownCount));
        }
    }

    [Fact]
    public void A_quest_lasts_from_Monday_to_Friday_or_over_the_weekend()
    {
        using var game = Start(0);
        game.Step();
        List<DayOfWeek> begins = [];
        // Subscribed after the first step, so the quest already running is not listed. From
        // Wednesday, the 14 days cross two Saturdays and two Mondays.
        Quest.QuestBegan += () => begins.Add(App.Clock.LocalTime.DayOfWeek);
        for (int day = 0; day < 14; day++)
            game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal([DayOfWeek.Saturday, DayOfWeek.Monday, DayOfWeek.Saturday, DayOfWeek.Monday], begins);
    }

    // Once the bundle "settings" is loaded, features without settings in any bundle are off. A bundle that changes one quest leaves the other as it was.
    [Theory]
    [InlineData("settings/GameSettings.json", "{}", 0, 0)]
    [InlineData("settings/DailyQuestPresets.json", """{ "weekday": { "steps": [{ "goal": 9 }] } }""", 1, 5)]
    public void Bundles_can_change_quests_or_switch_them_off(string file, string text, int steps, int onWeekend)
    {
        using var game = GameHost.StartOnMap(folder, prepare: () => AssetBundlesLoader.Instance.AddLoadedBundle("settings", Bundles.Of((file, text))));
        StorageController.Progress.HighestLevel = 2;
        game.Step(2);
        Assert.Equal(steps, Quest.Preset.steps.Count);
        // Wednesday noon plus 2.5 days is just past midnight on Saturday, so the weekend quest is
        // the one counted now.
        game.Skip(TimeSpan.FromDays(2.5)).Step(2);
        Assert.Equal(onWeekend, Quest.Preset.steps.Count);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_quest_ends_with_its_last_step_and_the_next_begins_with_the_weekend()
    {
        using var game = Start(0);
        Collect(1000);
        Watch(game, 60);
        Assert.True(Quest.IsComplete);
        Assert.Null(game.Find("Quest"));
        // From Wednesday noon to the start of Saturday are 2.5 days; the 90 seconds of tolerance
        // cover the minute just watched.
        Assert.Equal(2.5 * 86400, Quest.SecondsLeft, 90.0);

        var list = UIMainController.Open<UIDailyQuestPopup>();
        game.Step(1).Skip(TimeSpan.FromDays(2.5)).Step();
        Assert.Equal("DailyQuest.WeekendTitle", list.GetInChildren<Ribbon>()!.Title.Key);
        game.Press(Key.Escape).Step(1);
        // The surplus of the 1000 symbols collected earlier does not count for the new quest: the
        // bar shows just these 5.
        Collect(5);
        Watch(game, 4);
        Assert.Equal("DailyQuest.WeekendTitle", Quest.Preset.title);
        Assert.Equal("5 / 12", App.Root.Find("Quest")!.GetInChildren<KitBar>(includeInactive: true)!.Words.Text);
    }

    [Theory]
    [InlineData(1)] // the coins are flying
    [InlineData(2.2f)]
    [InlineData(2.8f)]
    [InlineData(3.2f)] // the steps are being filled
    [InlineData(4)]
    public void Quest_rewards_still_arrive_if_another_gift_box_opens_first(float seconds)
    {
        using var game = Start(0);
        Collect(35);
        game.Step(seconds);
        // The empty pack occupies the gift box without adding goods, so the sums below come from
        // the quest alone.
        UIOpenGiftBoxPopup.Give(new GiftPack());
        Watch(game, 25);
        Assert.Equal((1400, 54), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        Assert.Equal((2, 5), (Quest.CurrentStep, Quest.ShownCount));
    }

    [Fact]
    public void No_offer_opens_between_the_filling_of_a_quest_and_its_reward()
    {
        using var game = OfferTests.Start($$"""{ {{OfferTests.Sale}} }""");
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= 3600;
        MachineStatistics.Instance.slotMachineCurrentSession.spin = 1;
        StorageController.Progress.HighestLevel = 2;
        Collect(1000);
        game.Step(15);
        Assert.Equal((true, false), (game.IsOpen("OpenGiftBoxPopup"), game.IsOpen("SpecialOfferPopup")));
    }
}
