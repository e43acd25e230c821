namespace Hopreel.Game.Reminders;

/// <summary>Asks whether the game may call the player back, and shows how that would be: a bell rings, and somebody jumps up.</summary>
public sealed class UIPushEnablePopup : UIPopupWindow
{
    const float Push = 420, SwingSeconds = .35f, Bounce = .92f, PegY = 22;

    readonly RabbitInHat rabbit = new() { Anchor = Anchor.Bottom, X = -140, Scale = .85f };
    readonly Image bell = new("kit/call-bell") { Anchor = Anchor.Top, Pivot = new(.5f, .93f), Y = -PegY };
    Spring swing = new(0);

    /// <summary>Who does not say yes has said no, and is not asked again.</summary>
    public override void CloseWindow()
    {
        bool wasOpen = IsWindowVisible();
        base.CloseWindow();
        if (!wasOpen) return;
        if (!GameController.HasPush) GameController.PushEnabled = false;
        AnalyticsController.Track(new PushPopup(GameController.PushEnabled));
    }

    protected internal override void Layout()
    {
        rabbit.Idle();
        var bellButton = new Button { Name = "Bell", X = 170, Width = 240, Height = 320, Silent = true, WhenClicked = Ring, Children = [bell] };
        Show(new PopupPanel("PushEnablePopup.Title")
        {
            Children =
            [
                new SceneObject("Stage") { Width = PopupPanel.ContentWidth, Height = 350, Children = [rabbit, bellButton], Components = [new NowAndThen(3, 6, Ring)] },
                PopupPanel.Paragraph("PushEnablePopup.Text"),
                new Row(36)
                {
                    Children =
                    [
                        new KitButton(ButtonColour.Blue, "PushEnablePopup.No") { WhenClicked = () => CloseWindow(PopupCallbackType.Denied) },
                        new KitButton(ButtonColour.Green, "PushEnablePopup.Yes") { WhenClicked = Accept },
                    ],
                },
            ],
        });
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (swing.Step(0, SwingSeconds, Bounce, App.Clock.Delta)) bell.Rotation = swing.Value;
    }

    void Ring()
    {
        swing.Velocity = Push;
        AudioManager.PlayUISound("bell_ring");
        rabbit.Act("hatjump2");
    }

    void Accept()
    {
        GameController.PushEnabled = true;
        CloseWindow(PopupCallbackType.Accepted);
    }
}
