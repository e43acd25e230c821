namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// Blocks all touches while something outside the game is in progress, such as a purchase or a request to the server. After some seconds, lets the player
/// continue the game. A purchase then ends by itself, later or at the next start.
/// </summary>
public sealed class UIWaitBackground : UIBaseWindow
{
    const float ExitDelaySeconds = 8,
        FadeSeconds = .4f;

    Column exit = null!;
    float waited;

    protected internal override bool IsCover => true;

    public override void OpenWindow()
    {
        waited = 0;
        base.OpenWindow();
    }

    public override void TryCloseWindowByEscapeButton()
    {
        if (exit.Active)
            CloseWindow();
    }

    protected internal override void Layout()
    {
        Add(new WindowBackdrop(), new UIWaitIcon { Scale = 1.7f });
        Add(
            exit = new Column(30)
            {
                Y = -300,
                Active = false,
                Children =
                [
                    new Caption("WaitBackground.Long", Styles.SmallButton) { Width = 800, Wrap = true },
                    new KitSmallButton(ButtonColour.Blue, "WaitBackground.GoOn", 360) { WhenClicked = CloseWindow },
                ],
            }
        );
        // Fades in slowly, so that a very short wait does not make the screen flash.
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .7f, closeSeconds: .15f);
    }

    protected override void OnUpdate()
    {
        waited += App.Clock.RealDelta;
        exit.Active = waited > ExitDelaySeconds;
        exit.Opacity = Math.Clamp((waited - ExitDelaySeconds) / FadeSeconds, 0, 1);
    }
}
