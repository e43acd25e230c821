namespace Hopreel.Common.Ui.Windows;

public enum PopupCallbackType
{
    None = 0,
    Accepted = 1,
    Denied = 2,
    Skip = 3,
    PlayOn = 4,
}

/// <summary>The result that a popup reports when it closes.</summary>
public readonly record struct PopupCallbackParameters(PopupCallbackType CallbackType, object? CustomData = null);
