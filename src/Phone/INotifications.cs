namespace Hopreel.Phone;

/// <summary>The system's own notifications, which reach the player outside the game.</summary>
public interface INotifications
{
    /// <summary>Shows one in place of the last. Nobody waits for it, and it may come to nothing.</summary>
    /// <param name="picture">A file.</param>
    void Show(string title, string text, string picture);

    /// <summary>Takes back what is still shown.</summary>
    void Clear();
}
