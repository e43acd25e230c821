namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A large button with a text.</summary>
public sealed class KitButton : KitWordButton
{
    /// <summary>
    /// How far the text is above the middle of the button's picture. The picture includes the button's lower rim, so the face, on which the text stands, is
    /// higher.
    /// </summary>
    const float FaceRise = 14;

    const float WordMargin = 56;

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
