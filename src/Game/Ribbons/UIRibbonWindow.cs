using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Ribbons;

/// <summary>
/// Shows a new ribbon (an achievement) at the top of the screen for a few seconds. The rest of the screen still reacts to taps. A tap on the ribbon
/// opens the player's profile.
/// </summary>
public sealed class UIRibbonWindow : UIBaseWindow
{
    const float PlateWidth = 620,
        PlateHeight = 186,
        RosetteWidth = 122,
        TextWidth = 420;
    const float HiddenY = 160,
        ShownY = -290,
        SlideInSeconds = .5f,
        ShownSeconds = 2.6f,
        ReadSeconds = 1.8f,
        SlideOutSeconds = .25f;

    readonly Rosette rosette = new(RosetteWidth)
    {
        Anchor = Anchor.Left,
        X = 84,
        Y = -6,
    };
    readonly Caption words = new("", Styles.Small)
    {
        Width = TextWidth,
        Height = 70,
        Wrap = true,
        Align = Anchor.TopLeft,
    };
    readonly Button plate = new("kit/speech")
    {
        Name = "Achievement",
        Anchor = Anchor.Top,
        Width = PlateWidth,
        Height = PlateHeight,
    };
    int windowsBehind;
    double readAt;
    Action? whenMissed;

    protected internal override bool IsCover => true;

    /// <param name="whenMissed">Called if another window opens before the player has had time to read the ribbon.</param>
    internal static void Show(Achievement achievement, Action whenMissed)
    {
        var window = UIMainController.Window<UIRibbonWindow>();
        window.whenMissed = whenMissed;
        window.rosette.Show(achievement);
        window.words.SetText(() => achievement.Description);
        window.OpenWindow();
    }

    public override void OpenWindow()
    {
        base.OpenWindow();
        AudioManager.PlayUISound("finishsth");
        plate.KillTweens();
        plate.Y = HiddenY;
        plate.MoveYTo(ShownY, SlideInSeconds).Ease(Ease.OutBack).OnComplete(() => rosette.Add(Sparkle.StarBurst(8)));
        SlideOut(SlideInSeconds + ShownSeconds);
        windowsBehind = UIMainController.Instance.WindowCountInQueue();
        readAt = App.Clock.Now + ReadSeconds;
    }

    protected internal override void Layout()
    {
        PreventWindowQueue(true);
        var text = new Column(0)
        {
            Anchor = Anchor.Left,
            Pivot = new(0, .5f),
            X = 162,
        };
        text.Add(
            new Caption("Ribbon.New", Styles.Body)
            {
                Width = TextWidth,
                Height = 50,
                Align = Anchor.Left,
            },
            words
        );
        plate.Add(text, rosette);
        Add(plate);
        plate.Clicked += () =>
        {
            CloseWindow();
            UIUserProfilePopup.OpenOwn();
        };
    }

    // Hides the ribbon early when another window opens.
    protected override void OnUpdate()
    {
        int before = windowsBehind;
        windowsBehind = UIMainController.Instance.WindowCountInQueue();
        if (windowsBehind <= before)
            return;
        plate.KillTweens();
        SlideOut(0);
        if (App.Clock.Now < readAt)
            whenMissed?.Invoke();
    }

    void SlideOut(float delay) => plate.MoveYTo(HiddenY, SlideOutSeconds).Delay(delay).Ease(Ease.InQuad).OnComplete(CloseWindow);
}
