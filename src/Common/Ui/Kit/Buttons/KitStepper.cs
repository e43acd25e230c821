namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>
/// A number with a caption above it and two buttons that decrease and increase it. Reads the value in every frame, so that the number is right even if a tap
/// changed nothing.
/// </summary>
public sealed class KitStepper : SceneObject
{
    /// <summary>How far the caption is above the middle of the number.</summary>
    public const float CaptionRise = 58;

    const float ButtonSide = 74;

    readonly Label number = new("", Styles.Number)
    {
        Anchor = Anchor.Fill,
        Width = -150,
        Height = -16,
    };
    readonly Func<int> get;
    int shown = int.MinValue;

    /// <param name="change">Called with 1 to increase the value and −1 to decrease it.</param>
    public KitStepper(string textKey, Func<int> get, Action<int> change)
    {
        (Width, Height) = (240, 74);
        this.get = get;
        Add(new Caption(textKey, Styles.Tag) { Y = CaptionRise });
        Add(new Image("kit/pill-counter") { Anchor = Anchor.Fill });
        Add(number, Step("kit/button-minus", Anchor.Left, -1), Step("kit/button-plus", Anchor.Right, 1));

        Button Step(string picture, Anchor side, int step) =>
            new(picture)
            {
                Name = step > 0 ? "More" : "Less",
                Anchor = side,
                X = -step * 26,
                Width = ButtonSide,
                Height = ButtonSide,
                WhenClicked = () => change(step),
            };
    }

    protected override void OnUpdate()
    {
        int value = get();
        if (value == shown)
            return;
        if (shown != int.MinValue)
            number.ScaleFrom(1.3f, .25f).Ease(Ease.OutBack);
        (shown, number.Text) = (value, Language.FormatNumber(value));
    }
}
