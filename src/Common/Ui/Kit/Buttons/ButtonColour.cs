namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>
/// What a button's colour means to the player. Green confirms, orange is the main action, red ends or removes something, blue changes nothing, and grey is
/// unavailable.
/// </summary>
public enum ButtonColour
{
    Green,
    Orange,
    Red,
    Blue,
    Grey,
}
