namespace Hopreel.Common.Ui.Popups;

/// <summary>A short message that rises, stays long enough to be read, and closes by itself.</summary>
public sealed class UIInformationWindowPopup : UIPopupWindow
{
    const float MinSeconds = 2,
        SecondsPerLetter = .07f,
        GrowSeconds = .22f,
        FadeSeconds = .35f,
        Rise = 160;

    readonly Label description = new("", Styles.Body) { MaxWidth = 760 };
    SceneObject bubble = null!;
    float age,
        seconds;
    int windowsBehind;

    protected internal override bool IsCover => true;

    /// <summary>Shows a text of the language file at once.</summary>
    public static void Tell(string textKey, params ReadOnlySpan<object?> values)
    {
        var message = UIMainController.Window<UIInformationWindowPopup>();
        message.SetData(Language.Get(textKey, values));
        message.OpenPopup();
    }

    public static void TellComingSoon() => Tell("HUD.ComingSoon");

    public void SetData(string text) => description.Text = text;

    public override void OpenWindow()
    {
        (age, seconds) = (0, Math.Max(MinSeconds, description.Text.Length * SecondsPerLetter));
        base.OpenWindow();
        windowsBehind = UIMainController.Instance.WindowCountInQueue();
    }

    protected internal override void Layout()
    {
        PreventWindowQueue(true);
        Add(bubble = new Row { Padding = new(60, 44, 60, 52), Children = [new Image("kit/speech") { Anchor = Anchor.Fill }, description] });
    }

    protected override void OnUpdate()
    {
        age += App.Clock.Delta;
        int before = windowsBehind;
        windowsBehind = UIMainController.Instance.WindowCountInQueue();
        // Closes the message early if another window opens.
        if (windowsBehind > before)
            age = Math.Max(age, seconds - FadeSeconds);
        float grown = Math.Min(age / GrowSeconds, 1),
            left = Math.Clamp((seconds - age) / FadeSeconds, 0, 1);
        bubble.Scale = grown < 1 ? MathF.Sin(grown * 2.1f) * 1.16f : 1;
        // The message rises only to the middle, so that things above it, such as a code that was just copied, stay readable.
        bubble.Y = -Rise * MathF.Pow(1 - Math.Min(age / seconds, 1), 3);
        bubble.Opacity = left;
        if (left <= 0)
            CloseWindow();
    }
}
