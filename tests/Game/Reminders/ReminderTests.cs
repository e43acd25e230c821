using System.Collections.Concurrent;
using System.Net.Sockets;
using Hopreel.Common.Ui;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Reminders;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Reminders;

/// <summary>It is noon on the 15th.</summary>
public sealed class ReminderTests : FolderTest
{
    readonly FakeNotifications phone = new();
    readonly Evening evening = new();

    GameHost Start(bool? choice = true) => GameHost.StartOnMap(folder, prepare: () =>
    {
        Device.Notifications = phone;
        if (choice is { } wants) GameController.PushEnabled = wants;
    }, greets: choice == null, features: [new InterfaceFeature(), new RemindersFeature(), evening]);

    /// <summary>Something waits each evening.</summary>
    sealed class Evening : OwnFeature
    {
        /// <summary>He has had today's.</summary>
        public bool IsOver { get; set; }

        /// <summary>He has seen that something waits there, so he is asked whether he wants to be called.</summary>
        public bool IsKnown { get; set; }

        public override TooltipData[] Tooltips => [new WindowTooltip("PushEnablePopup", _ => !GameController.HasPush && IsKnown) { Times = 3 }];

        // Any words will do.
        public override IEnumerable<LocalNotification> Reminders =>
            [new("PushEnablePopup", App.Clock.Local.Date.AddDays(IsOver ? 1 : 0).AddHours(20), "gift", Window)];
    }

    [Fact]
    public void Who_stays_away_is_called_at_the_right_times_in_his_language()
    {
        using var game = Start();
        Language.SwitchLanguage(LanguageCode.DE);
        GameHost.Game.RemoveOneHeart();
        game.Step(1).Minimise().Idle(TimeSpan.FromDays(30));
        Assert.Equal(
            [
                "15 12:30 Alle Herzen sind zurück", $"15 20:00 {Language.Get("PushEnablePopup.Title")}", "16 09:00 Guten Morgen!", "16 17:30 Die Lichter gehen an",
                "19 18:00 Das Kaninchen sucht dich", "21 18:00 Dein Platz ist noch frei", "23 18:00 Es ist still ohne dich",
            ],
            phone.Shown);
        Assert.Empty(game.Errors);

        game.Restore().Step(1);
        Assert.False(phone.IsShown);
    }

    [Fact]
    public void Who_was_here_is_not_called_for_what_he_has()
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        evening.IsOver = true;
        game.Step(1).Minimise().Idle(TimeSpan.FromHours(30));
        Assert.Empty(phone.Shown);
        // What the computer sleeps through is old when it wakes up.
        game.Skip(TimeSpan.FromHours(6)).Idle(TimeSpan.FromHours(1)).Restore().Step(1);
        Assert.Empty(phone.Shown);
        Assert.False(game.IsOpen(OwnFeature.Window));

        evening.IsOver = false;
        game.Minimise().Idle(TimeSpan.FromDays(1)).Restore().Step(1);
        Assert.Equal([$"17 20:00 {Language.Get("PushEnablePopup.Title")}"], phone.Shown);
        Assert.True(game.IsOpen(OwnFeature.Window));
    }

    [Theory]
    [InlineData("PushEnablePopup.Yes", true)]
    [InlineData("PushEnablePopup.No", false)]
    [InlineData("Close", false)]
    public void The_player_is_asked_once_and_the_settings_have_the_last_word(string answer, bool accepted)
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

        evening.IsKnown = true;
        Assert.True(IsAsked());
        // Another game of his has come, which is no answer.
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Skip(TimeSpan.FromDays(3)).Step(1);
        game.ComeBack();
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
