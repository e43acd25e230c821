namespace Hopreel.Engine.Input;

public enum Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, Tab, Space, Copy, Cut, Paste, SelectAll, F1 }

/// <summary>Takes typed text, gets the keys that edit it.</summary>
public interface ITypingTarget
{
    void Type(string text);
    void Press(Key key);
}

/// <summary>Keys and typed text. What has the focus gets them; Escape is the back key, whatever has the focus.</summary>
public sealed class Keyboard
{
    readonly Queue<(Key Key, string? Text)> waiting = [];

    /// <summary>The back key went down. Only whoever subscribed last hears it: what opened last closes first.</summary>
    public event Action? Back;

    /// <summary>Raised for every key that no text field takes.</summary>
    public event Action<Key>? Pressed;

    /// <summary>Somebody types, whatever for.</summary>
    public event Action? Used;

    /// <summary>The text field being written in.</summary>
    public ITypingTarget? Focus { get; set; }

    /// <param name="isHeld">
    /// It went down earlier. A held Escape goes back once, not through every window, a held space bar spins once, and a held Enter submits once.
    /// </param>
    public void Press(Key key, bool isHeld = false)
    {
        if (!isHeld || key is not (Key.Escape or Key.Space or Key.Enter)) waiting.Enqueue((key, null));
    }

    public void Type(string text) => waiting.Enqueue((default, text));

    internal void Deliver()
    {
        while (waiting.TryDequeue(out var next))
        {
            if (Focus is Component { IsRunning: false }) Focus = null;
            Used.Raise();
            try
            {
                // In a window that closes it keeps the focus and takes nothing.
                var field = Focus is Component { Object.IsInteractable: false } ? null : Focus;
                if (next.Text != null) field?.Type(next.Text);
                else if (next.Key == Key.Escape) (Back?.GetInvocationList()[^1] as Action).Raise();
                else if (field != null) field.Press(next.Key);
                else Pressed.Raise(next.Key);
            }
            catch (Exception e) { App.Log.Error("keyboard", e); }
        }
    }
}
