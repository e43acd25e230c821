using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Daily.Quests;
using Hopreel.Game.Daily.Wheel;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Daily;

/// <summary>The reminders that are set when a player leaves the game. Each test begins at noon on Wednesday, the 15th.</summary>
public sealed class DailyReminderTests
{
    [Fact]
    public void The_reminder_about_the_daily_box_is_set_for_the_next_evening_with_an_unopened_box()
    {
        using var game = GameHost.StartOnMap();
        // Players who have just got a return gift are not reminded of the next one.
        StorageController.Part<DailyBonusData>().spinsToReturn = 50;
        Assert.Equal(["15 20:00 Today's box is still waiting"], RemindersOf(new DailyBonusFeature()));
        DailyBonusController.Instance.ApplyReward();
        Assert.Equal(["16 20:00 Today's box is still waiting"], RemindersOf(new DailyBonusFeature()));
        game.Skip(TimeSpan.FromHours(13)).Step();
        Assert.Equal(["16 20:00 Today's box is still waiting"], RemindersOf(new DailyBonusFeature()));
        game.Skip(TimeSpan.FromHours(20)).Step();
        Assert.Equal(["17 20:00 Today's box is still waiting"], RemindersOf(new DailyBonusFeature()));
    }

    [Fact]
    public void Reminders_promise_a_return_gift_only_if_the_player_will_get_one()
    {
        using var game = GameHost.StartOnMap();
        Assert.True(IsPromisedAndGiven());
        DailyBonusController.Instance.GiveReturnGift("giftbox2_3");
        Assert.False(IsPromisedAndGiven());

        bool IsPromisedAndGiven()
        {
            game.Step(1);
            bool isPromised = MapParts.All.Reminders.Any(reminder => reminder.Name == "MissingFor3Days");
            game.Minimise().Idle(TimeSpan.FromDays(4)).Restore().Step(1);
            Assert.Equal(isPromised, DailyBonusController.Instance.ReturnGift != null);
            return isPromised;
        }
    }

    [Fact]
    public void The_player_is_asked_about_reminders_after_opening_the_first_daily_box()
    {
        using var game = GameHost.StartOnMap(
            prepare: () => Device.Notifications = new FakeNotifications(),
            greets: true,
            features: [new DailyBonusFeature(), new Question()]
        );
        Assert.False(IsAsked());
        StorageController.Part<DailyBonusData>().lastTime = 1;
        Assert.True(IsAsked());
        // The window of this test closes without an answer, as if the player had quit the game. Such a player is asked again on another day.
        game.Press(Key.Escape).Skip(TimeSpan.FromDays(3)).Step(1);
        game.VisitMachine();
        Assert.True(IsAsked());

        bool IsAsked()
        {
            UIGameWindow.Instance!.ShowHUD();
            game.Step(2);
            return game.IsOpen("PushEnablePopup");
        }
    }

    /// <summary>Stands in for the window of the reminders feature that asks the player.</summary>
    sealed class Question : TestFeature
    {
        public override WindowTemplate[] Windows => [WindowTemplate.Of<TestWindow>("PushEnablePopup")];
    }

    [Theory]
    [InlineData(0, false, "16 10:20")]
    [InlineData(0, true, null)]
    [InlineData(2, false, "18 10:20")]
    [InlineData(2, true, "18 10:20")] // another one begins at midnight
    public void A_reminder_about_an_unfinished_quest_comes_in_the_morning(int day, bool isFilled, string? time)
    {
        using var game = GameHost.StartOnMap();
        game.Skip(TimeSpan.FromDays(day)).Step(1);
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Progress.HighestLevel = 2;
        StorageController.Part<DailyQuestData>().QuestToday.isComplete = isFilled;
        Assert.Equal(time == null ? [] : [$"{time} A quest is waiting for you"], RemindersOf(new QuestsFeature()));
    }

    [Fact]
    public void A_reminder_about_the_wheel_comes_after_a_day_once_the_wheel_is_open()
    {
        using var game = GameHost.StartOnMap();
        Assert.Empty(RemindersOf(new WheelFeature()));
        StorageController.Progress.HighestLevel = 3;
        Assert.Equal(["16 12:00 Lucky wheel"], RemindersOf(new WheelFeature()));
    }

    /// <summary>The time and title of each reminder. Also checks that the window exists which the reminder opens.</summary>
    static string[] RemindersOf(Feature feature)
    {
        var reminders = feature.Reminders.ToArray();
        Assert.All(reminders, reminder => Assert.True(App.Templates.Has(reminder.Window)));
        return [.. reminders.Select(reminder => $"{reminder.Time:dd HH:mm} {Language.Get($"{reminder.Name}.Title")}")];
    }
}
