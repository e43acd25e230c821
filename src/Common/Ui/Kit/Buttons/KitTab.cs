namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A tab on the upper edge of a panel. The selected tab looks joined to the panel.</summary>
public sealed class KitTab : Toggle
{
    static readonly TextStyle off = Styles.SmallButton with { Size = 36 },
        on = Styles.Body with { Size = 38, Weight = FontWeight.Black };

    readonly Caption word;

    public KitTab(string textKey, ToggleGroup group, float width = 220)
        : base("kit/tab-on", "kit/tab-off")
    {
        (Name, Width, Group) = (textKey, width, group);
        Add(
            word = new Caption(textKey, off)
            {
                Anchor = Anchor.Fill,
                Y = -2,
                Width = -56,
                Height = -30,
            }
        );
        Changed += isOn => word.Style = isOn ? on : off;
    }
}
