using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Daily.Quests;
using Hopreel.Game.Daily.Wheel;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Daily;

/// <summary>What calls a player back who leaves now. It is noon on Wednesday, the 15th.</summary>
public sealed class DailyReminderTests
{
    [Fact]
    public void Todays_box_calls_on_the_evening_until_it_is_opened()
    {
        using var game = GameHost.StartOnMap();
        Assert.Equal(["15 20:00 Today's box is still waiting"], CallsOf(new DailyBonusFeature()));
        DailyBonusController.Instance!.ApplyReward();
        Assert.Equal(["16 20:00 Today's box is still waiting"], CallsOf(new DailyBonusFeature()));
        game.Skip(TimeSpan.FromHours(13)).Step();
        Assert.Equal(["16 20:00 Today's box is still waiting"], CallsOf(new DailyBonusFeature()));
        game.Skip(TimeSpan.FromHours(20)).Step();
        Assert.Equal(["17 20:00 Today's box is still waiting"], CallsOf(new DailyBonusFeature()));
    }

    [Fact]
    public void Who_has_opened_his_first_box_is_asked_whether_he_wants_to_be_called()
    {
        using var game = GameHost.StartOnMap(prepare: () => Device.Notifications = new FakeNotifications(), greets: true, features: [new DailyBonusFeature(), new Question()]);
        Assert.False(IsAsked());
        StorageController.Part<DailyBonusData>().lastTime = 1;
        Assert.True(IsAsked());
        // He may have ended the game in place of an answer.
        game.Press(Key.Escape).Skip(TimeSpan.FromDays(3)).Step(1);
        game.ComeBack();
        Assert.True(IsAsked());

        bool IsAsked()
        {
            UIGameWindow.Instance!.ShowHUD();
            game.Step(2);
            return game.IsOpen("PushEnablePopup");
        }
    }

    /// <summary>The reminders bring it.</summary>
    sealed class Question : OwnFeature
    {
        public override WindowTemplate[] Windows => [WindowTemplate.Of<OwnWindow>("PushEnablePopup")];
    }

    [Theory]
    [InlineData(0, false, "16 10:20")]
    [InlineData(0, true, null)]
    [InlineData(2, false, "18 10:20")]
    [InlineData(2, true, "18 10:20")]       // another one begins at midnight
    public void A_quest_that_can_be_filled_calls_in_the_morning(int day, bool isFilled, string? call)
    {
        using var game = GameHost.StartOnMap();
        game.Skip(TimeSpan.FromDays(day)).Step(1);
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Progress.HighestLevel = 2;
        StorageController.Part<DailyQuestData>().QuestToday.isComplete = isFilled;
        Assert.Equal(call == null ? [] : [$"{call} A quest is waiting for you"], CallsOf(new QuestsFeature()));
    }

    [Fact]
    public void The_wheel_calls_after_a_day_who_knows_it()
    {
        using var game = GameHost.StartOnMap();
        Assert.Empty(CallsOf(new WheelFeature()));
        StorageController.Progress.HighestLevel = 3;
        Assert.Equal(["16 12:00 Lucky wheel"], CallsOf(new WheelFeature()));
    }

    /// <summary>When, and with which words. Who comes finds a window.</summary>
    static string[] CallsOf(Feature feature)
    {
        var calls = feature.Reminders.ToArray();
        Assert.All(calls, call => Assert.True(App.Templates.Has(call.Window)));
        return [.. calls.Select(call => $"{call.Time:dd HH:mm} {Language.Get($"{call.Name}.Title")}")];
    }
}
