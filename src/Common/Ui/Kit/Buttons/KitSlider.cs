/*
 * Gives the base Slider its trough, gold bar and handle.
 */
namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A line with a handle to drag.</summary>
public sealed class KitSlider : Slider
{
    /// <summary>
    /// Taken off at both sides, making the bar 18 smaller than the trough.
    /// </summary>
    const float Rim = 9;

    public KitSlider(float width) : base("kit/bar-trough")
    {
        (Width, Inset) = (width, 34);
        Bar = new ProgressFill("kit/bar-gold") { Anchor = Anchor.Fill, Width = -2 * Rim, Height = -2 * Rim };
        Handle = new Image("kit/slider-handle");
    }
}
