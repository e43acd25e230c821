using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Network;

namespace Hopreel.Tests.Taps;

// What the random player does.
partial class TapsTests
{
    static readonly Key[] keys = Enum.GetValues<Key>().Except([Key.F1]).ToArray();
    static readonly string[] words =
    [
        "Ana",
        "confirm",
        "  ",
        "<b>bold",
        "ünïcödé",
        "שלום",
        "🐰🐰🐰",
        "{0}",
        "a very long sentence that fits into no field of the whole fair, however wide it is",
    ];
    static readonly (int, int)[] sizes = [(540, 960), (270, 480), (1080, 700), (400, 1000), (333, 777)];

    /// <summary>The last backup of the server's database. Null if there is none, or if it has been restored.</summary>
    string? backup;

    /// <summary>Whether a backup has ever been restored.</summary>
    bool wasRestored;

    /// <summary>The text field that the player has last filled in on purpose, and not by typing at random.</summary>
    ITypingTarget? written;

    void DoSomething()
    {
        Taps++;
        switch (random.Next(1000))
        {
            case < 50:
                Press(Key.Escape);
                break;
            case < 60:
                Press(keys[random.Next(keys.Length)]);
                break;
            case < 75:
                Type(words[random.Next(words.Length)]);
                break;
            case < 120:
                Touch(Anywhere(), "somewhere");
                break;
            case < 160:
                Drag();
                break;
            case < 170:
                Wheel();
                break;
            case < 180:
                DrawPicture();
                break;
            case < 186:
                Minimise();
                break;
            case < 200:
                Sleep();
                break;
            case < 203:
                Quit();
                break;
            case < 207:
                Crash();
                break;
            case < 208:
                CrashServer();
                break;
            case < 209 when random.Next(3) == 0:
                PlayElsewhere();
                break;
            case < 211:
                ReceiveLife();
                break;
            case < 214:
                SwitchNetwork();
                break;
            case < 216:
                ChangeClock();
                break;
            case < 236:
                Spin();
                break;
            case < 266:
                TouchTwo();
                break;
            case < 272:
                Rest();
                break;
            case < 274:
                FoundClan();
                break;
            case < 278:
                Sign();
                break;
            case < 280:
                RestoreServer();
                break;
            case < 290:
                LetFriendAct();
                break;
            case < 800 when App.Keyboard.Focus != null && App.Keyboard.Focus != written:
                written = App.Keyboard.Focus;
                Type(words[random.Next(words.Length)]);
                break;
            default:
                if (finger.Choose() is { } target)
                    Touch(Host.Middle(target), Finger.Describe(target));
                else
                    Touch(Anywhere(), "somewhere, because nothing can be pressed");
                break;
        }
    }

    Vector2 Anywhere() => new(random.Next(-540, 540), random.Next(-960, 960));

    void Press(Key key)
    {
        story.Tell($"{key}");
        App.Keyboard.Press(key);
    }

    void Type(string word)
    {
        story.Tell($"types {word}");
        App.Keyboard.Type(word);
    }

    void Tap(Vector2 point)
    {
        host.Down(point);
        Pass(0);
        host.Up(point);
    }

    void Touch(Vector2 point, string what)
    {
        bool isLong = random.Next(20) == 0,
            isDouble = random.Next(10) == 0;
        story.Tell($"{what}{(isLong ? ", long" : "")}{(isDouble ? ", twice" : "")}");
        host.Down(point);
        Pass(isLong ? 1.2f : 0);
        host.Up(point);
        if (isDouble)
            host.Down(point).Up(point);
    }

    // Presses two objects at the same time, which may open two windows at once.
    void TouchTwo()
    {
        if (finger.Choose() is not { } first || finger.Choose() is not { } second)
            return;
        story.Tell($"{Finger.Describe(first)} and {Finger.Describe(second)} at once");
        Vector2[] points = [App.Screen.ToPixel(Host.Middle(first)), App.Screen.ToPixel(Host.Middle(second))];
        for (int i = 0; i < points.Length; i++)
            App.Touches.Down(points[i].X, points[i].Y, i);
        Pass(0);
        for (int i = 0; i < points.Length; i++)
            App.Touches.Up(points[i].X, points[i].Y, i);
    }

    void Drag()
    {
        var (from, to) = (finger.Choose() is { } target && random.Next(2) == 0 ? Host.Middle(target) : Anywhere(), Anywhere());
        story.Tell($"drags from {from} to {to}");
        host.Down(from);
        for (int i = 1; i <= 8; i++)
        {
            Pass(0);
            host.Move(Vector2.Lerp(from, to, i / 8f));
        }
        host.Up(to);
    }

    void Wheel()
    {
        story.Tell("wheel");
        var pixel = App.Screen.ToPixel(Anywhere());
        App.Touches.Wheel(pixel.X, pixel.Y, random.Next(-3, 4));
    }

    void DrawPicture()
    {
        var (width, height) = sizes[random.Next(sizes.Length)];
        story.Tell($"draws a picture of {width} × {height}");
        host.TakeScreenshot(width, height).Dispose();
        foreach (var label in App.Root.GetAllInChildren<Label>())
            Check(!label.Text.Contains("#!#"), $"missing text: {label.Text}");
    }

    void Minimise()
    {
        story.Tell("minimises");
        host.Minimise();
        // Minimising hands over the rewards that are still flying. Timed ones start now, and not when the player returns.
        CheckBooks();
        host.Idle(TimeSpan.FromMinutes(random.Next(300))).Restore();
        Pass(0);
    }

    // Skips days or hours, or goes on just before midnight, so that days, seasons and tournaments end while the player is there.
    void Sleep()
    {
        var time = random.Next(3) switch
        {
            0 => TimeSpan.FromHours(random.Next(24 * 8)),
            1 => TimeSpan.FromHours(random.Next(1, 30)),
            _ => TimeSpan.FromDays(1) - (random.Next(2) == 0 ? clock.Now.UtcDateTime : App.Clock.LocalTime).TimeOfDay - TimeSpan.FromSeconds(random.Next(10)),
        };
        if (time < TimeSpan.Zero)
            return;
        story.Tell($"{time} passes");
        Step(App.FrameLength, App.Clock.WallClock + time);
    }

    // Lets time pass, because much happens by itself while the player does nothing.
    void Rest()
    {
        story.Tell("does nothing");
        Pass(random.Next(30));
    }

    void FoundClan()
    {
        story.Tell("founds a clan");
        ClanActions.Instance.StartFounding(
            new()
            {
                name = $"Clan {random.Next(1000)}",
                badge = ClanBadge.CreateRandom(),
                foundertag = AppUtils.GetUserTag(),
            }
        );
    }

    void SwitchNetwork()
    {
        connection.IsDown = !connection.IsDown;
        story.Tell(connection.IsDown ? "the network is down" : "the network is back");
    }

    // Only the clock of the player's computer is wrong. The server's clock stays right.
    void ChangeClock()
    {
        clockError = random.Next(2) == 0 ? TimeSpan.Zero : TimeSpan.FromMinutes(random.Next(-3000, 3000));
        story.Tell($"the clock is wrong by {clockError}");
        Step(App.FrameLength, clock.Now + clockError);
    }

    void Quit()
    {
        story.Tell("quits");
        host.Close();
        StartAgain();
    }

    // Ends the game without a warning. Changes made in the last frame may be lost.
    void Crash()
    {
        if (books == null)
            return;
        story.Tell("the game crashes");
        var before = Player.Latest;
        Pass(0);
        if (host.App.HasQuit)
            StartAgain();
        else
            StartAgain(CopyAfterKill(data), before);
    }

    void CrashServer()
    {
        story.Tell("the server crashes");
        Kill();
    }

    // The operator makes a backup of the server's database, and later restores it.
    void RestoreServer()
    {
        if (backup == null)
        {
            story.Tell("the server is backed up");
            Restart(() => File.Copy(DatabaseFile, backup = Path.Combine(folder, $"backup {Taps}.db")));
            return;
        }
        story.Tell("the server is restored");
        Restart(() =>
        {
            DeleteDatabase();
            File.Move(backup, DatabaseFile);
        });
        (backup, wasRestored) = (null, true);
    }

    // Signs the guest book, or opens the question whether to sign out.
    void Sign()
    {
        if (GameServer.SignedInUser != null)
        {
            story.Tell("wants to sign out");
            GameServer.AskToSignOut();
            return;
        }
        string name = random.Next(2) == 0 ? "Ana" : "Zoe";
        story.Tell($"signs the guest book as {name}");
        UIMainController.Open<UIGuestBookPopup>();
        // New guests write their magic word twice.
        foreach (string text in (string[])[name, "open sesame", "open sesame"])
        {
            Pass(1);
            if (host.App.HasQuit)
                return;
            App.Keyboard.Type(text);
            App.Keyboard.Press(Key.Enter);
        }
    }

    void PlayElsewhere()
    {
        playsElsewhere = true;
        story.Tell("plays on another computer");
        UploadFromOtherComputer(random.Next(20000));
    }

    void ReceiveLife()
    {
        if (AppUtils.GetUserTag() == "")
            return;
        story.Tell("somebody sends a life");
        SendGift();
    }

    // One of the player's friends does something that concerns the player, or the player joins a friend's clan.
    void LetFriendAct()
    {
        if (AppUtils.GetUserTag() is not { Length: > 0 } player)
            return;
        string friend = $"friend {random.Next(3)}";
        var (tag, _, session, _) = LogIn(friend).Result;
        string clan = (string)Post("social.requestuserprofile", $$"""{"usertag":"{{tag}}"}""", session).Result["data"]!["clantag"]!;
        if (clan != "" && random.Next(4) == 0)
        {
            story.Tell($"joins the clan of {friend}");
            ClanActions.Instance.Join(new() { clantag = clan });
            return;
        }
        (string Path, string Body)[] acts =
        [
            ("social.clancreate", """{"claninfo":{"name":"Moles"}}"""),
            ("social.clanjoinleft", """{"join":false}"""),
            ("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{player}}"}"""),
            ("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}"""),
            ("social.remotetrigger", """{"triggertype":2}"""),
            ("social.followsomeone", $$"""{"someonetag":["{{player}}"],"action":"follow"}"""),
            ("mails.sendorrequestlife", $$"""{"to":["{{player}}"],"msgtype":0}"""),
            ("invite.claimreward", $$"""{"inviteUseId":"{{player}}"}"""),
            // Reaches the level at which the player gets a gift for the invitation, and buys a gift for the clan.
            (
                "state.save",
                """{"state":{"progressData":{"MaxMatch3Level":3},"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":1}]}}},"previous":0}"""
            ),
            ("data.remove", "{}"),
        ];
        var (path, body) = acts[random.Next(acts.Length)];
        story.Tell($"{friend}: {path} {Status(Post(path, body, session).Result)}");
    }

    // Spins several times, possibly until the player has no carrots left.
    void Spin()
    {
        for (int i = random.Next(1, 30); i > 0 && host.Find("Spin") is { } spin; i--)
        {
            Taps++;
            Touch(Host.Middle(spin), "Spin");
            Pass(random.Next(40) / 10f);
            if (host.App.HasQuit)
                return;
        }
    }
}
