namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A small button with a text, which also fits into a row of a list.</summary>
public sealed class KitSmallButton : KitWordButton
{
    const float FaceRise = 9;

    public KitSmallButton(ButtonColour colour, string textKey, float width = 200)
        : base(
            colour,
            "-small",
            new Caption(textKey, Styles.SmallButton)
            {
                Anchor = Anchor.Fill,
                Y = FaceRise,
                Width = -76,
                Height = -48,
            }
        )
    {
        (Name, PressedOffset, Width, Height) = (textKey, 11, width, 106);
        Add(Word);
    }
}
