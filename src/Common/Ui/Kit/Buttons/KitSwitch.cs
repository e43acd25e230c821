namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A knob in a groove: green on the right for on, brown on the left for off.</summary>
public sealed class KitSwitch : Toggle
{
    public KitSwitch() : base("kit/toggle-on", "kit/toggle-off")
    {
        KnobReach = 39;
        Knob = new Image("kit/toggle-knob");
    }
}
