/*
 * A text input in the kit's look, whose placeholder is read by its key once, while it is built.
 */
namespace Hopreel.Game.Ui.Kit;

/// <summary>A line to write on.</summary>
public sealed class KitField : TextField
{
    public KitField(float width, string placeholderKey = "") : base("kit/text-field", Styles.Body, margin: 36)
    {
        Width = width;
        if (placeholderKey != "") Placeholder = Language.Get(placeholderKey);
    }
}
