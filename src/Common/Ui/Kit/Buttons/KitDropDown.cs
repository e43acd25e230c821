/*
 * Styles the base DropDown with kit pictures and adds an arrow at its right end.
 */
namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A drop-down list in the game's look.</summary>
public sealed class KitDropDown : DropDown
{
    /// <summary>
    /// Shared by the base constructor and the arrow picture, so both use the same width.
    /// </summary>
    const float ArrowWidth = 48;

    public KitDropDown(float width)
        : base("kit/text-field", "kit/panel-row", Styles.Body, margin: 36, ArrowWidth)
    {
        Width = width;
        SelectedRowPicture = App.Art.Get("kit/row-own");
        Add(
            new Image("kit/arrow-down")
            {
                Anchor = Anchor.Right,
                X = -52,
                Width = ArrowWidth,
                Height = 45,
            }
        );
    }
}
