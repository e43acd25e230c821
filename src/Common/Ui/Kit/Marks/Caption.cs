namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>
/// A text in the player's language, from a key or a function. The text changes when the player changes the language. If there is neither a key nor a function,
/// set the text directly.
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
            // Clears the old text, because nothing else replaces it if there is no key.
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
