namespace Hopreel.Engine.Input;

/// <summary>The clipboard. This class keeps copied text within the program; a window replaces it with the system's clipboard.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
