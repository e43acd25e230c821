namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>Base of the buttons with a text.</summary>
public abstract class KitWordButton : Button
{
    readonly string size;

    /// <param name="size">The end of the names of the button's pictures, such as "-small".</param>
    /// <param name="word">The text. The derived class has to add it to the button's children.</param>
    protected KitWordButton(ButtonColour colour, string size, Caption word)
        : base(PictureOf(colour, size)) => (this.size, Colour, Word) = (size, colour, word);

    public Caption Word { get; }

    public ButtonColour Colour
    {
        get;
        set
        {
            field = value;
            UpdatePicture();
        }
    }

    /// <summary>
    /// Whether the player can pay the button's price. If not, the button is grey but still works, because a tap then tells the player what they lack.
    /// </summary>
    public bool IsPayable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            UpdatePicture();
        }
    } = true;

    static string PictureOf(ButtonColour colour, string size) => $"kit/button-{colour.FileName()}{size}";

    void UpdatePicture() => SetPicture(PictureOf(IsPayable ? Colour : ButtonColour.Grey, size));
}
