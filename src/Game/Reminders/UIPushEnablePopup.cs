/*
 * Puts the question with two buttons and stores the answer in GameController.PushEnabled, which
 * NotificationsController reads when a reminder falls due. The buttons, the close button and the
 * back key all end in Answer, which saves, tracks and closes. Ring, started by a tap on the bell
 * or by a random timer, only gives the swing spring a push; OnUpdate then carries the motion on
 * frame by frame.
 */
namespace Hopreel.Game.Reminders;

/// <summary>Asks whether the game may show notifications. A ringing bell and a rabbit that jumps up show what notifications are like.</summary>
public sealed class UIPushEnablePopup : UIBaseWindow
{
    const float Push = 420,
        SwingSeconds = .35f,
        Bounce = .92f,
        PegY = 22;

    readonly RabbitInHat rabbit = new()
    {
        Anchor = Anchor.Bottom,
        X = -140,
        Scale = .85f,
    };
    /// <summary>
    /// The pivot near the top edge lets the bell swing from its peg instead of turning about its
    /// middle.
    /// </summary>
    readonly Image bell = new("kit/call-bell")
    {
        Anchor = Anchor.Top,
        Pivot = new(.5f, .93f),
        Y = -PegY,
    };
    Spring swing = new(0);

    /// <summary>
    /// The back key and the close button mean "no", and the player is not asked again. If the game itself closes the window, the question stays open.
    /// </summary>
    public override void TryCloseWindowByEscapeButton()
    {
        // Ignored until the window is completely open, so a key pressed too early does not count
        // as a refusal.
        if (IsWindowCompletelyOpen())
            Answer(false);
    }

    protected override void OnCloseButtonClick() => Answer(false);

    protected internal override void Layout()
    {
        rabbit.StartIdling();
        var bellButton = new Button
        {
            Name = "Bell",
            X = 170,
            Width = 240,
            Height = 320,
            Silent = true,
            WhenClicked = Ring,
            Children = [bell],
        };
        Show(
            new PopupPanel("PushEnablePopup.Title")
            {
                Children =
                [
                    new SceneObject("Stage")
                    {
                        Width = PopupPanel.ContentWidth,
                        Height = 350,
                        Children = [rabbit, bellButton],
                        Components = [new RandomTimer(3, 6, Ring)],
                    },
                    PopupPanel.Paragraph("PushEnablePopup.Text"),
                    new Row(36)
                    {
                        Children =
                        [
                            new KitButton(ButtonColour.Blue, "PushEnablePopup.No") { WhenClicked = () => Answer(false) },
                            new KitButton(ButtonColour.Green, "PushEnablePopup.Yes") { WhenClicked = () => Answer(true) },
                        ],
                    },
                ],
            }
        );
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (swing.Step(0, SwingSeconds, Bounce, App.Clock.Delta))
            bell.Rotation = swing.Value;
    }

    void Ring()
    {
        // Sets the speed instead of adding to it, so quick taps do not pile up. The angle is kept,
        // and a ring in mid-swing goes on from there.
        swing.Velocity = Push;
        AudioManager.PlayUISound("bell_ring");
        rabbit.PlayOnce("hatjump2");
    }

    void Answer(bool accepts)
    {
        GameController.PushEnabled = accepts;
        AnalyticsController.Track(new PushPopup(accepts));
        CloseWindow();
    }
}
