namespace Hopreel.Engine.Input;

public enum Key
{
    Escape,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Home,
    End,
    Tab,
    Space,
    Copy,
    Cut,
    Paste,
    SelectAll,
    F1,
}

/// <summary>An object that receives typed text and editing keys while it has the focus, such as a text field.</summary>
public interface ITypingTarget
{
    /// <summary>The upper and the lower end of the caret, in canvas units. An input method, as for Chinese, shows its suggestions there.</summary>
    (Vector2 Top, Vector2 Bottom) Caret { get; }

    void Type(string text);
    void Press(Key key);
}

/// <summary>Collects keys and typed text, and delivers them once a frame to the text field with the focus or, without one, to the listeners.</summary>
public sealed class Keyboard
{
    readonly Queue<(Key Key, string? Text)> waiting = [];

    /// <summary>Raised when Escape is pressed. Only the listener that subscribed last is called, so that the window opened last is closed first.</summary>
    public event Action? BackPressed;

    /// <summary>Raised for every key other than Escape that no text field receives.</summary>
    public event Action<Key>? Pressed;

    /// <summary>Raised for every key and every typed text, even if a text field receives it.</summary>
    public event Action? InputReceived;

    /// <summary>The text field that receives typed text; null for none.</summary>
    public ITypingTarget? Focus { get; set; }

    /// <param name="isRepeat">
    /// Whether this is an automatic repeat of a key that is held down. Repeats of Escape, Space and Enter are ignored: a held Escape closes
    /// one window, not all of them, a held space bar spins once, and a held Enter submits once.
    /// </param>
    public void Press(Key key, bool isRepeat = false)
    {
        if (!isRepeat || key is not (Key.Escape or Key.Space or Key.Enter))
            waiting.Enqueue((key, null));
    }

    public void Type(string text) => waiting.Enqueue((default, text));

    internal void Deliver()
    {
        while (waiting.TryDequeue(out var next))
        {
            if (Focus is Component { IsRunning: false })
                Focus = null;
            InputReceived.Raise();
            try
            {
                // A text field in a window that is closing keeps the focus, but receives nothing.
                var field = Focus is Component { Object.IsInteractableInTree: false } ? null : Focus;
                if (next.Text != null)
                    field?.Type(next.Text);
                else if (next.Key == Key.Escape)
                    (BackPressed?.GetInvocationList()[^1] as Action).Raise();
                else if (field != null)
                    field.Press(next.Key);
                else
                    Pressed.Raise(next.Key);
            }
            catch (Exception e)
            {
                App.Log.Error("keyboard", e);
            }
        }
    }
}
