namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// A text in the player's language, from a key or a function. It follows a change of the language. Without either, set its text directly.
/// </summary>
public sealed class Caption : Label, ILocalize
{
    Func<string>? words;
    string key = "";

    public Caption(string key = "", TextStyle? style = null)
        : base("", style ?? Styles.Body) => Name = Key = key;

    /// <param name="words">Returns the text. Called again when the language changes.</param>
    public Caption(Func<string> words, TextStyle? style = null)
        : base("", style ?? Styles.Body) => SetText(words);

    public string Key
    {
        get => key;
        set
        {
            key = value;
            // Without a key, nothing else would replace the old text.
            if (value == "")
                Text = "";
            SetText(value == "" ? null : () => Language.Get(value));
        }
    }

    /// <inheritdoc cref="Caption(Func{string}, TextStyle?)"/>
    public void SetText(Func<string>? words)
    {
        this.words = words;
        OnLanguageSwitch();
    }

    public void OnLanguageSwitch()
    {
        if (words != null)
            Text = words();
    }
}
