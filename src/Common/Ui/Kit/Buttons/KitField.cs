namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A text field of one line, with a placeholder in the player's language.</summary>
public sealed class KitField : TextField, ILocalize
{
    readonly string placeholderKey;

    public KitField(float width, string placeholderKey = "")
        : base("kit/text-field", Styles.Body, margin: 36)
    {
        (Width, this.placeholderKey) = (width, placeholderKey);
        OnLanguageSwitch();
    }

    public void OnLanguageSwitch()
    {
        if (placeholderKey != "")
            Placeholder = Language.Get(placeholderKey);
    }
}
