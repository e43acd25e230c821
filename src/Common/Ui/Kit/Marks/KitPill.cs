/*
 * Combines a background, an icon and a number that starts at "0"; callers update it through
 * Number.
 */
namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A dark counter with an icon on its left end.</summary>
public sealed class KitPill : Image
{
    public KitPill(string icon, float width = 240)
        : base("kit/pill-counter")
    {
        (Name, Width) = (icon, width);
        // With Anchor.Fill, negative sizes are margins: a 240-wide pill leaves 140 for the number,
        // shifted right of the icon.
        Add(
            Number = new Label("0", Styles.Number)
            {
                Anchor = Anchor.Fill,
                X = 22,
                Width = -100,
                Height = -16,
            }
        );
        Add(Icon = new KitIcon(icon, 84) { Anchor = Anchor.Left, X = 24 });
    }

    public Label Number { get; }

    public KitIcon Icon { get; }
}
