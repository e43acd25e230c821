namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A red star with a very short text on it, such as a discount.</summary>
public sealed class Burst : Image
{
    public Burst(string words, float side = 104)
        : base("kit/badge-burst")
    {
        (Width, Height) = (side, side);
        Add(
            Words = new Label(words, Styles.Number with { Size = 38, OutlineColour = Styles.Brown })
            {
                Anchor = Anchor.Fill,
                Y = side * .03f,
                Width = -side * .18f,
            }
        );
    }

    public Label Words { get; }
}
