using Hopreel.Game.Social.Clans;

namespace Hopreel.Tests.Taps;

// What he does.
partial class TapsTests
{
    static readonly Key[] keys = Enum.GetValues<Key>().Except([Key.F1]).ToArray();
    static readonly string[] words = ["Ana", "confirm", "  ", "<b>bold", "ünïcödé", "שלום", "🐰🐰🐰", "{0}", "a very long sentence that fits into no field of the whole fair, however wide it is"];
    static readonly (int, int)[] sizes = [(540, 960), (270, 480), (1080, 700), (400, 1000), (333, 777)];

    /// <summary>In this field he has written something already.</summary>
    ITypingTarget? written;

    void DoSomething()
    {
        Taps++;
        switch (random.Next(1000))
        {
            case < 50: Press(Key.Escape); break;
            case < 60: Press(keys[random.Next(keys.Length)]); break;
            case < 75: Type(words[random.Next(words.Length)]); break;
            case < 120: Touch(Anywhere(), "somewhere"); break;
            case < 160: Drag(); break;
            case < 170: Wheel(); break;
            case < 180: Look(); break;
            case < 186: Leave(); break;
            case < 200: Sleep(); break;
            case < 203: Quit(); break;
            case < 207: LoseBattery(); break;
            case < 208: KillServer(); break;
            case < 209 when random.Next(3) == 0: PlayElsewhere(); break;
            case < 211: GetPresent(); break;
            case < 214: LoseNetwork(); break;
            case < 216: TurnClock(); break;
            case < 236: Spin(); break;
            case < 266: TouchTwo(); break;
            case < 272: Rest(); break;
            case < 274: FoundClan(); break;
            case < 800 when App.Keyboard.Focus != null && App.Keyboard.Focus != written:
                written = App.Keyboard.Focus;
                Type(words[random.Next(words.Length)]);
                break;
            default:
                if (finger.Choose() is { } target) Touch(Host.Middle(target), Finger.Describe(target));
                else Touch(Anywhere(), "nothing is there");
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
        bool isLong = random.Next(20) == 0, isDouble = random.Next(10) == 0;
        story.Tell($"{what}{(isLong ? ", long" : "")}{(isDouble ? ", twice" : "")}");
        host.Down(point);
        Pass(isLong ? 1.2f : 0);
        host.Up(point);
        if (isDouble) host.Down(point).Up(point);
    }

    // Two fingers, or two windows at a time.
    void TouchTwo()
    {
        if (finger.Choose() is not { } first || finger.Choose() is not { } second) return;
        story.Tell($"{Finger.Describe(first)} and {Finger.Describe(second)} at once");
        Vector2[] points = [App.Screen.ToPixel(Host.Middle(first)), App.Screen.ToPixel(Host.Middle(second))];
        for (int i = 0; i < points.Length; i++) App.Touches.Down(points[i].X, points[i].Y, i);
        Pass(0);
        for (int i = 0; i < points.Length; i++) App.Touches.Up(points[i].X, points[i].Y, i);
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

    void Look()
    {
        var (width, height) = sizes[random.Next(sizes.Length)];
        story.Tell($"{width} × {height}");
        host.Picture(width, height).Dispose();
        foreach (var label in App.Root.GetAllBelow<Label>()) Check(!label.Text.Contains("#!#"), $"there are no words for {label.Text}");
    }

    void Leave()
    {
        story.Tell("minimises");
        host.Minimise();
        // What he has seen is his now, and does not wait for him.
        KeepBooks();
        host.Idle(TimeSpan.FromMinutes(random.Next(300))).Restore();
        Pass(0);
    }

    // Or he stays up until midnight, when days, seasons and tournaments end before his eyes.
    void Sleep()
    {
        var time = random.Next(3) switch
        {
            0 => TimeSpan.FromHours(random.Next(24 * 8)),
            1 => TimeSpan.FromHours(random.Next(1, 30)),
            _ => TimeSpan.FromDays(1) - (random.Next(2) == 0 ? clock.Now.UtcDateTime : App.Clock.Local).TimeOfDay - TimeSpan.FromSeconds(random.Next(10)),
        };
        if (time < TimeSpan.Zero) return;
        story.Tell($"{time} pass");
        Step(App.FrameLength, App.Clock.WallClock + time);
    }

    // Much happens by itself when he only looks.
    void Rest()
    {
        story.Tell("looks on");
        Pass(random.Next(30));
    }

    void FoundClan()
    {
        story.Tell("founds a clan");
        ClanDesk.Instance!.Found(new() { name = $"Clan {random.Next(1000)}", badge = ClanBadge.Draw(), foundertag = AppUtils.GetUserTag() });
    }

    void LoseNetwork()
    {
        line.IsDown = !line.IsDown;
        story.Tell(line.IsDown ? "the network is gone" : "the network is back");
    }

    // The server's goes on.
    void TurnClock()
    {
        turned = random.Next(2) == 0 ? TimeSpan.Zero : TimeSpan.FromMinutes(random.Next(-3000, 3000));
        story.Tell($"the clock is wrong by {turned}");
        Step(App.FrameLength, clock.Now + turned);
    }

    void Quit()
    {
        story.Tell("quits");
        host.Close();
        StartAgain();
    }

    // What happened in the last frame may be lost.
    void LoseBattery()
    {
        if (books == null) return;
        story.Tell("is killed");
        var before = latest;
        Pass(0);
        if (host.App.HasQuit) StartAgain();
        else StartAgain(LeftIn(data), before);
    }

    void KillServer()
    {
        story.Tell("the server is killed");
        Kill();
    }

    void PlayElsewhere()
    {
        playsElsewhere = true;
        story.Tell("plays elsewhere");
        SaveElsewhere(random.Next(20000));
    }

    void GetPresent()
    {
        if (AppUtils.GetUserTag() == "") return;
        story.Tell("somebody sends a life");
        SendGift();
    }

    // To the last carrot, if he likes.
    void Spin()
    {
        for (int i = random.Next(1, 30); i > 0 && host.Find("Spin") is { } spin; i--)
        {
            Taps++;
            Touch(Host.Middle(spin), "Spin");
            Pass(random.Next(40) / 10f);
            if (host.App.HasQuit) return;
        }
    }
}
