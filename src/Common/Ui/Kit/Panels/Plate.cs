namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A small dark plate with a word or a countdown on it.</summary>
public sealed class Plate : Image
{
    const float DefaultWidth = 172,
        Margins = 44;

    public Plate(string textKey = "")
        : base("kit/button-round-label")
    {
        (Width, Height) = (DefaultWidth, 60);
        Add(
            Words = new Caption(textKey, Styles.Number with { Size = 35, Outline = 0 })
            {
                Anchor = Anchor.Fill,
                Y = 3,
                Width = -Margins,
                Height = -18,
            }
        );
    }

    public Caption Words { get; }

    /// <summary>Widens the plate if its text needs more room. Only for plates that have enough room beside them.</summary>
    public void Stretch() => Width = Math.Max(DefaultWidth, Words.PreferredSize.X + Margins);
}
