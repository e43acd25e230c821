namespace Hopreel.Game.Ui.Kit;

/// <summary>A text by its key, in the language chosen. Without a key, its words are set by hand.</summary>
public sealed class Caption : Label, ILocalize
{
    string key;

    public Caption(string key = "", TextStyle? style = null) : base("", style ?? Styles.Body)
    {
        this.key = key;
        Name = key;
        OnLanguageSwitch();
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

    public void OnLanguageSwitch()
    {
        if (key != "") Text = Language.Get(key);
    }
}
