namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A text in the language chosen, by its key or with values in it. Without either, its words are set by hand.</summary>
public sealed class Caption : Label, ILocalize
{
    Func<string>? words;
    string key = "";

    public Caption(string key = "", TextStyle? style = null) : base("", style ?? Styles.Body) => Name = Key = key;

    /// <param name="words">Asked again in another language.</param>
    public Caption(Func<string> words, TextStyle? style = null) : base("", style ?? Styles.Body) => Say(words);

    public string Key
    {
        get => key;
        set
        {
            key = value;
            // What it said before is not said any more.
            if (value == "") Text = "";
            Say(value == "" ? null : () => Language.Get(value));
        }
    }

    /// <inheritdoc cref="Caption(Func{string}, TextStyle?)"/>
    public void Say(Func<string>? words)
    {
        this.words = words;
        OnLanguageSwitch();
    }

    public void OnLanguageSwitch()
    {
        if (words != null) Text = words();
    }
}
