namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A button that fits a row of a list.</summary>
public sealed class KitSmallButton : Button
{
    const float FaceRise = 9;

    public KitSmallButton(ButtonColour colour, string textKey, float width = 200) : base($"kit/button-{colour.FileName()}-small")
    {
        (Name, HeldDrop, Width, Height) = (textKey, 11, width, 106);
        Add(Word = new Caption(textKey, Styles.SmallButton) { Anchor = Anchor.Fill, Y = FaceRise, Width = -58, Height = -48 });
    }

    public Caption Word { get; }
}
