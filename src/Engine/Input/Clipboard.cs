namespace Hopreel.Engine.Input;

/// <summary>Copied text. A window ties it to the system's; without one it stays in the program.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
