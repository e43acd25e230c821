namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>
/// What a button's colour usually means to the player. Green confirms, orange invites to an action, red ends or removes something, and blue is for other
/// actions. Grey means that the player cannot use the button now, or cannot pay its price.
/// </summary>
public enum ButtonColour
{
    Green,
    Orange,
    Red,
    Blue,
    Grey,
}
