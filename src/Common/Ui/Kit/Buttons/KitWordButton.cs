namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A button with a word on its face, in one of the kit's colours.</summary>
public abstract class KitWordButton : Button
{
    readonly string size;

    /// <param name="size">What the names of its pictures end with.</param>
    /// <param name="word">Each kind puts it where it belongs.</param>
    protected KitWordButton(ButtonColour colour, string size, Caption word) : base(PictureOf(colour, size)) =>
        (this.size, Colour, Word) = (size, colour, word);

    public Caption Word { get; }

    public ButtonColour Colour
    {
        get;
        set
        {
            field = value;
            Dress();
        }
    }

    /// <summary>It is grey while the player has too little for its price, and can still be tapped: that tells him what he lacks.</summary>
    public bool IsPayable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Dress();
        }
    } = true;

    static string PictureOf(ButtonColour colour, string size) => $"kit/button-{colour.FileName()}{size}";

    void Dress() => Wear(PictureOf(IsPayable ? Colour : ButtonColour.Grey, size));
}
