namespace Hopreel.Game.Ui.Kit.Panels;

/// <summary>A small dark plate with a word or a countdown on it.</summary>
public sealed class Plate : Image
{
    public Plate(string textKey = "") : base("kit/button-round-label")
    {
        (Width, Height) = (172, 60);
        Add(Words = new Caption(textKey, Styles.Number with { Size = 35, Outline = 0 }) { Anchor = Anchor.Fill, Y = 3, Width = -56, Height = -18 });
    }

    public Caption Words { get; }
}
