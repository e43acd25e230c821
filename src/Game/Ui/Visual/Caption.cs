/*
 * Remembers the key beside the text, so that the words can be looked up again when the language or
 * the key changes.
 */
namespace Hopreel.Game.Ui.Visual;

/// <summary>A text by its key, in the language chosen.</summary>
public sealed class Caption : Label, ILocalize
{
    string key;

    public Caption(string key, TextStyle? style = null) : base(Language.Get(key), style ?? Styles.Body)
    {
        this.key = key;
        Name = key;
    }

    public string Key
    {
        get => key;
        set
        {
            key = value;
            OnLanguageSwitch();
        }
    }

    /// <summary>
    /// Replaces whatever was written to Text directly.
    /// </summary>
    public void OnLanguageSwitch() => Text = Language.Get(key);
}
