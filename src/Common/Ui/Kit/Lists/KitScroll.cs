namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Content that scrolls up and down, with a scroll bar.</summary>
public class KitScroll : ScrollView
{
    protected KitScroll(float width, float height)
    {
        (Width, Height) = (width, height);
        Add(
            new ScrollBar(this, "kit/scroll-track", "kit/scroll-thumb")
            {
                Anchor = Anchor.RightTall,
                X = 16,
                Width = 20,
            }
        );
    }
}
