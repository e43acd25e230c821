namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// Keeps touches away while something outside the game is under way, such as a purchase. Whoever has waited long may go on
/// playing: what is under way ends by itself, now or at the next start.
/// </summary>
public sealed class UIWaitBackground : UIBaseWindow
{
    const float Patience = 8, FadeSeconds = .4f;

    Column wayOut = null!;
    float waited;

    protected internal override bool IsCover => true;

    public override void OpenWindow()
    {
        waited = 0;
        base.OpenWindow();
    }

    public override void TryCloseWindowByEscapeButton()
    {
        if (wayOut.Active) CloseWindow();
    }

    protected internal override void Layout()
    {
        Add(new Cover { Colour = Styles.Dusk }, new UIWaitIcon { Scale = 1.7f });
        Add(wayOut = new Column(30)
        {
            Y = -300, Active = false,
            Children =
            [
                new Caption("WaitBackground.Long", Styles.SmallButton) { Width = 800, Wrap = true },
                new KitSmallButton(ButtonColour.Blue, "WaitBackground.GoOn", 360) { WhenClicked = CloseWindow },
            ],
        });
        // What takes but a moment does not flash.
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .7f, closeSeconds: .15f);
    }

    protected override void OnUpdate()
    {
        waited += App.Clock.RealDelta;
        wayOut.Active = waited > Patience;
        wayOut.Opacity = Math.Clamp((waited - Patience) / FadeSeconds, 0, 1);
    }
}
