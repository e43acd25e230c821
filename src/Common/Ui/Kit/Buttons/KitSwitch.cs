namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>An on/off switch with a sliding knob: on the right and green for on, on the left and brown for off.</summary>
public sealed class KitSwitch : Toggle
{
    public KitSwitch()
        : base("kit/toggle-on", "kit/toggle-off")
    {
        KnobReach = 39;
        Knob = new Image("kit/toggle-knob");
    }
}
