using SkiaSharp;

namespace Hopreel.Phone;

/// <summary>
/// Shows an act, which is a short show in place of an ad, in front of the game. A curtain closes over the game, opens on the act, and at the end
/// closes and opens on the game again. A ring counts down the seconds for which the player has to watch. After that they can leave, or watch
/// the act to its end.
/// </summary>
sealed class ActPlayer : SceneObject
{
    const float CurtainSeconds = .4f,
        CornerX = -86,
        CornerY = -96;

    static readonly TextStyle number = new(52)
    {
        Colour = SKColors.White,
        OutlineColour = new(0x24, 0x12, 0x4f),
        Outline = 5,
    };

    readonly SceneObject act;
    readonly AdKind kind;
    readonly Action<AdStatus> report;
    readonly ScreenOverlay cover = new();
    readonly Label seconds = new("", number) { Y = 4 };
    readonly Image ring = new("kit/clock-ring") { Fill = Fill.Clockwise };
    readonly Button cross = new("kit/button-close")
    {
        Name = "Leave",
        Anchor = Anchor.TopRight,
        X = CornerX,
        Y = CornerY,
        Active = false,
    };
    readonly Image[] curtains = [new(App.Screen.Curtain) { Pivot = new(0, .5f) }, new(App.Screen.Curtain) { Pivot = new(0, .5f) }];
    readonly Image clock = new("kit/clock")
    {
        Anchor = Anchor.TopRight,
        X = CornerX,
        Y = CornerY,
        Active = false,
    };
    bool isOver;

    public ActPlayer(SceneObject act, AdKind kind, Action<AdStatus> report)
    {
        (this.act, this.kind, this.report) = (act, kind, report);
        (Anchor, KeepAcrossScenes) = (Anchor.Fill, true);
        clock.Add(ring, seconds);
        Add(cover, clock, cross, curtains[0], curtains[1]);
        cover.Tapped += () => report.Raise(AdStatus.Clicked);
        cross.Clicked += Leave;
    }

    /// <summary>Length of the act in seconds, and the seconds after which the player may leave.</summary>
    (float Length, float Stay) Times => kind == AdKind.Rewarded ? (8, 5) : (3, 1);

    // While the act is shown, the back key (Escape) goes to the act and not to the game behind it.
    protected override void OnCreate()
    {
        App.Keyboard.BackPressed += Leave;
        PlaceCurtain(1);
    }

    protected override void OnDestroy() => App.Keyboard.BackPressed -= Leave;

    protected override void OnStart() => Run(Play());

    void Leave() => isOver |= cross.Active;

    IEnumerator<Wait> Play()
    {
        var pictures = App.Art.Preload(act.GetAllInChildren<Image>(includeInactive: true).Select(image => image.Picture?.Name).OfType<string>());
        yield return Wait.For(MoveCurtain(from: 1, to: 0));
        yield return Wait.For(pictures);
        report.Raise(AdStatus.Displayed);
        // Hides the game, so that no time is spent on drawing it behind the act.
        var game = App.Root.Children.Where(layer => layer != this && layer.Opacity == 1).ToArray();
        foreach (var layer in game)
            layer.Opacity = 0;
        Insert(1, act);
        yield return Wait.For(MoveCurtain(from: 0, to: 1));

        var (length, stay) = Times;
        clock.Active = true;
        yield return Wait.For(Tweens.Value(stay, 0, stay, ShowTime, this).Ease(Ease.Linear));
        (clock.Active, cross.Active) = (false, true);
        cross.ScaleFrom(.4f, .3f).Ease(Ease.OutBack);
        double end = App.Clock.Now + length - stay;
        yield return Wait.Until(() => isOver || App.Clock.Now >= end);

        cross.Active = false;
        yield return Wait.For(MoveCurtain(from: 1, to: 0));
        act.Destroy();
        foreach (var layer in game)
            layer.Opacity = 1;
        yield return Wait.For(MoveCurtain(from: 0, to: 1));
        Destroy();
        report.Raise(AdStatus.Hidden);
    }

    void ShowTime(float left)
    {
        ring.FillAmount = left / Times.Stay;
        seconds.Text = $"{MathF.Ceiling(left)}";
    }

    Tween MoveCurtain(float from, float to) => Tweens.Value(from, to, CurtainSeconds, PlaceCurtain, this).Ease(to > from ? Ease.InOutSine : Ease.OutQuad);

    // Places both halves of the curtain between 0 (closed: they meet in the middle of the screen) and 1 (out of sight at the sides).
    void PlaceCurtain(float open)
    {
        var size = App.Screen.VisibleSize;
        for (int i = 0; i < curtains.Length; i++)
        {
            int side = i == 0 ? 1 : -1;
            // Hides the open curtain, because it would come into view if the window became wider.
            curtains[i].Active = open < 1;
            curtains[i].X = side * size.X / 2 * open;
            curtains[i].ScaleY = size.Y / Math.Max(1, curtains[i].Height);
            curtains[i].ScaleX = side * curtains[i].ScaleY;
        }
    }
}
