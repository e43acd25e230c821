using System.Collections.Concurrent;
using System.Net.Sockets;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Daily.Quests;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Reminders;

/// <summary>It is noon on the 15th.</summary>
public sealed class ReminderTests : FolderTest
{
    readonly FakeNotifications phone = new();

    GameHost Start(bool? choice = true) => GameHost.StartOnMap(folder, prepare: () =>
    {
        Device.Notifications = phone;
        if (choice is { } wants) GameController.PushEnabled = wants;
    }, greets: choice == null);

    [Fact]
    public void Who_stays_away_is_called_at_the_right_times_in_his_language()
    {
        using var game = Start();
        Language.SwitchLanguage(LanguageCode.DE);
        StorageController.Progress.HighestLevel = 3;
        GameHost.Game.RemoveOneHeart();
        game.Step(1).Minimise().Idle(TimeSpan.FromDays(30));
        Assert.Equal(
            [
                "15 12:30 Alle Herzen sind zurück", "15 20:00 Die Box von heute wartet noch", "16 09:00 Guten Morgen!", "16 12:00 Glücksrad", "16 17:30 Die Lichter gehen an",
                "19 18:00 Das Kaninchen sucht dich", "21 18:00 Dein Platz ist noch frei", "23 18:00 Es ist still ohne dich",
            ],
            phone.Shown);
        Assert.Empty(game.Errors);

        game.Restore().Step(1);
        Assert.False(phone.IsShown);
        Assert.True(game.IsOpen("MissingForNDaysPopup"));
    }

    [Fact]
    public void Who_was_here_is_not_called_for_what_he_has()
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Part<DailyBonusData>().lastTime = DateTimeUtils.GetCurrentLocalDate0HourTimeUtc();
        game.Step(1).Minimise().Idle(TimeSpan.FromHours(30));
        Assert.Empty(phone.Shown);
        // What the computer sleeps through is old when it wakes up.
        game.Skip(TimeSpan.FromHours(6)).Idle(TimeSpan.FromHours(1)).Restore().Step(1);
        Assert.Empty(phone.Shown);
        Assert.False(game.IsOpen("DailyBonusPopup"));

        game.Minimise().Idle(TimeSpan.FromDays(1)).Restore().Step(1);
        Assert.Equal(["17 20:00 Today's box still waits"], phone.Shown);
        Assert.True(game.IsOpen("DailyBonusPopup"));
    }

    [Theory]
    [InlineData(0, false, "16 10:20")]
    [InlineData(0, true, null)]
    [InlineData(2, false, "18 10:20")]
    [InlineData(2, true, "18 10:20")]       // another one begins at midnight
    public void A_quest_that_can_be_filled_calls_in_the_morning(int day, bool isFilled, string? call)
    {
        using var game = Start();
        game.Skip(TimeSpan.FromDays(day)).Step(1);
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Part<DailyBonusData>().lastTime = DateTimeUtils.GetCurrentLocalDate0HourTimeUtc();
        StorageController.Progress.HighestLevel = 2;
        StorageController.Part<DailyQuestData>().QuestToday.isComplete = isFilled;
        game.Minimise().Idle(TimeSpan.FromHours(23)).Restore().Step(1);
        string[] expected = call == null ? [] : [$"{call} The quest waits for you"];
        Assert.Equal(expected, phone.Shown.Where(shown => shown.Contains("quest")));
        Assert.Equal(call != null, game.IsOpen("DailyQuestPopup"));
    }

    [Theory]
    [InlineData("PushEnablePopup.Yes", true)]
    [InlineData("PushEnablePopup.No", false)]
    [InlineData("Close", false)]
    public void The_player_is_asked_once_after_his_first_box_and_the_settings_have_the_last_word(string answer, bool accepted)
    {
        using var game = Start(choice: null);
        bool IsCalled()
        {
            phone.Shown.Clear();
            game.Minimise().Idle(TimeSpan.FromDays(1)).Restore().Step();
            UIMainController.Instance.CloseAllWindowByEscape();
            game.Step(1);
            return phone.Shown.Count > 0;
        }
        bool IsAsked()
        {
            UIGameWindow.Instance!.ShowHUD();
            game.Step(2);
            return game.IsOpen("PushEnablePopup");
        }
        Assert.False(IsAsked() || IsCalled());

        StorageController.Part<DailyBonusData>().lastTime = 1;
        Assert.True(IsAsked());
        game.Tap("Bell").Step(1);
        game.Choose(answer);
        Assert.Equal(accepted, IsCalled());
        Assert.False(IsAsked());

        game.Choose("Tab.Settings").Tap("Push");
        Assert.Equal(!accepted, IsCalled());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_bus_that_is_gone_or_hangs_holds_nobody_up()
    {
        string file = Path.Combine(folder, "bus");
        using var silent = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        silent.Bind(new UnixDomainSocketEndPoint(file));
        silent.Listen();
        using var told = new BlockingCollection<string>();
        foreach (string address in (string[])[$"unix:path={file}", $"unix:path={file}.gone"])
        {
            using var bus = new DesktopNotifications(address, told.Add);
            bus.Show("Title", "Text", file);
            bus.Clear();
            Assert.False(bus.WasClicked());
        }
        Assert.True(told.TryTake(out _, TimeSpan.FromSeconds(60)));
    }
}
