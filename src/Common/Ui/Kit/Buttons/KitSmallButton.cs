namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A button that fits a row of a list.</summary>
public sealed class KitSmallButton : Button
{
    const float FaceRise = 9;

    readonly ButtonColour colour;

    public KitSmallButton(ButtonColour colour, string textKey, float width = 200) : base(PictureOf(colour))
    {
        this.colour = colour;
        (Name, HeldDrop, Width, Height) = (textKey, 11, width, 106);
        Add(Word = new Caption(textKey, Styles.SmallButton) { Anchor = Anchor.Fill, Y = FaceRise, Width = -58, Height = -48 });
    }

    public Caption Word { get; }

    /// <summary>It is grey while the player has too little for its price, and can still be tapped: that tells him what he lacks.</summary>
    public bool IsPayable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Wear(PictureOf(value ? colour : ButtonColour.Grey));
        }
    } = true;

    static string PictureOf(ButtonColour colour) => $"kit/button-{colour.FileName()}-small";
}
