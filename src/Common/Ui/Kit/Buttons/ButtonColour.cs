namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>Green confirms, orange is the main action, red ends something or takes it away, blue changes nothing, and grey is unavailable.</summary>
public enum ButtonColour
{
    Green,
    Orange,
    Red,
    Blue,
    Grey,
}
