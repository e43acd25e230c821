namespace Hopreel.Phone;

/// <summary>The notifications of the system, which the player sees outside the game.</summary>
public interface INotifications
{
    /// <summary>Shows a notification in place of the previous one. Returns at once; errors are not reported to the caller.</summary>
    /// <param name="picture">Path of an image file.</param>
    void Show(string title, string text, string picture);

    /// <summary>Removes the notification if it is still shown.</summary>
    void Clear();
}
