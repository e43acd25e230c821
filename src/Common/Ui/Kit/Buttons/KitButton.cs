namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A large button with a text.</summary>
public sealed class KitButton : KitWordButton
{
    /// <summary>
    /// The button's picture includes its lower rim. So the middle of its face, where the text stands, is this far above the picture's middle.
    /// </summary>
    const float FaceRise = 14,
        WordMargin = 46;

    public KitButton(ButtonColour colour, string textKey, float width = 340)
        : base(
            colour,
            "",
            new Caption(textKey, Styles.Button)
            {
                Anchor = Anchor.Fill,
                Y = FaceRise,
                Width = -WordMargin * 2,
                Height = -60,
            }
        )
    {
        (Name, PressedOffset) = (textKey, 13);
        Width = width;
        if (colour == ButtonColour.Orange)
            Add(new Shine { ShouldShine = () => IsPayable });
        Add(Word);
    }
}
