using System.Collections.Concurrent;
using System.Net.Sockets;
using Hopreel.Common.Ui;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Reminders;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Reminders;

/// <summary>Each test starts at noon on the 15th, in a time zone 7 hours behind UTC.</summary>
public sealed class ReminderTests : FolderTest
{
    readonly FakeNotifications phone = new();
    readonly Evening evening = new();

    GameHost Start(bool? choice = true) =>
        GameHost.StartOnMap(
            folder,
            settings => settings with { StartTime = new(2030, 5, 15, 12, 0, 0, TimeSpan.FromHours(-7)) },
            prepare: () =>
            {
                Device.Notifications = phone;
                if (choice is { } wants)
                    GameController.PushEnabled = wants;
            },
            greets: choice == null,
            features: [new InterfaceFeature(), new RemindersFeature(), evening]
        );

    /// <summary>A feature that reminds the player every evening at 20:00.</summary>
    sealed class Evening : TestFeature
    {
        /// <summary>Whether the player already has what today's reminder is for. The next reminder is then due tomorrow.</summary>
        public bool IsOver { get; set; }

        /// <summary>Whether the player knows the feature. Only then may the game ask whether they want reminders.</summary>
        public bool IsKnown { get; set; }

        public override TooltipData[] Tooltips => [new WindowTooltip("PushEnablePopup", _ => !GameController.HasPush && IsKnown) { MaxTimes = 3 }];

        // The text does not matter here, so it uses that of an existing window.
        public override IEnumerable<LocalNotification> Reminders =>
            [new("PushEnablePopup", App.Clock.LocalTime.Date.AddDays(IsOver ? 1 : 0).AddHours(20), "gift", Window)];
    }

    [Fact]
    public void An_absent_player_gets_reminders_at_the_right_times_in_their_language()
    {
        using var game = Start();
        Language.SwitchLanguage(LanguageCode.DE);
        GameHost.Game.RemoveOneHeart();
        game.Step(1).Minimise().Idle(TimeSpan.FromDays(30));
        Assert.Equal(
            [
                "15 12:30 Alle Herzen sind zurück",
                $"15 20:00 {Language.Get("PushEnablePopup.Title")}",
                "16 09:00 Guten Morgen!",
                "16 17:30 Die Lichter gehen an",
            ],
            phone.Shown
        );
        Assert.Empty(game.Errors);

        game.Restore().Step(1);
        Assert.False(phone.IsShown);
    }

    [Fact]
    public void A_player_is_not_reminded_of_what_they_already_have()
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        evening.IsOver = true;
        game.Step(1).Minimise().Idle(TimeSpan.FromHours(30));
        Assert.Empty(phone.Shown);
        // Reminders that were due while the computer slept are not shown after it wakes up.
        game.Skip(TimeSpan.FromHours(6)).Idle(TimeSpan.FromHours(1)).Restore().Step(1);
        Assert.Empty(phone.Shown);
        Assert.False(game.IsOpen(TestFeature.Window));

        evening.IsOver = false;
        game.Minimise().Idle(TimeSpan.FromDays(1)).Restore().Step(1);
        Assert.Equal([$"17 20:00 {Language.Get("PushEnablePopup.Title")}"], phone.Shown);
        Assert.True(game.IsOpen(TestFeature.Window));
        // The window opens only on the first return after the reminder.
        game.Press(Key.Escape).Step(1).Minimise().Idle(TimeSpan.FromMinutes(1)).Restore().Step(1);
        Assert.False(game.IsOpen(TestFeature.Window));
    }

    [Fact]
    public void A_window_left_open_does_not_open_again_after_a_reminder_of_it()
    {
        using var game = Start();
        UIMainController.Open<TestFeature.TestWindow>();
        game.Step(1).Minimise().Idle(TimeSpan.FromHours(9)).Restore().Step(1).Press(Key.Escape).Step(2);
        Assert.NotEmpty(phone.Shown);
        Assert.False(game.IsOpen(TestFeature.Window));
    }

    [Theory]
    [InlineData("PushEnablePopup.Yes", true)]
    [InlineData("PushEnablePopup.No", false)]
    [InlineData("Close", false)]
    public void The_player_is_asked_once_about_reminders_and_can_change_that_in_the_settings(string answer, bool accepted)
    {
        using var game = Start(choice: null);
        bool IsReminded()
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
        Assert.False(IsAsked() || IsReminded());

        evening.IsKnown = true;
        Assert.True(IsAsked());
        // Closes the window as it closes when another save is loaded. That is not an answer, so the player is asked again.
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Skip(TimeSpan.FromDays(3)).Step(1);
        game.VisitMachine();
        Assert.True(IsAsked());
        game.Tap("Bell").Step(1);
        game.Choose(answer);
        Assert.Equal(accepted, IsReminded());
        Assert.False(IsAsked());

        game.Choose("Tab.Settings").Tap("Push");
        Assert.Equal(!accepted, IsReminded());
        Assert.Empty(game.Errors);
    }

    [LinuxFact]
    public void A_missing_or_hanging_notification_bus_does_not_block_the_game()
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
