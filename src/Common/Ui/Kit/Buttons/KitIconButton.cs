namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A small button with an icon instead of a text.</summary>
public sealed class KitIconButton : Button
{
    const float FaceRise = 9;

    public KitIconButton(ButtonColour colour, string icon)
        : base($"kit/button-{colour.FileName()}-small")
    {
        (Name, PressedOffset) = (icon, 11);
        Add(Icon = new KitIcon(icon, 72) { Y = FaceRise });
    }

    public KitIcon Icon { get; }
}
