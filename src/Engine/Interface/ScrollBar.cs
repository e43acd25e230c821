namespace Hopreel.Engine.Interface;

/// <summary>Shows which part of a scroll view's content is visible. The bar is hidden while all of the content is visible.</summary>
public class ScrollBar : Image
{
    readonly ScrollView view;
    readonly Image thumb;

    public ScrollBar(ScrollView view, string track, string thumb)
        : base(track)
    {
        this.view = view;
        this.thumb = Add(new Image(thumb) { Anchor = Anchor.Top, Pivot = new(.5f, 1) });
    }

    protected override void OnLateUpdate()
    {
        float share = view.VisibleShare,
            height = Size.Y,
            length = Math.Max(height * share, Width * 2);
        Opacity = share < 1 ? 1 : 0;
        thumb.Height = length;
        thumb.Y = (length - height) * (1 - view.NormalisedPosition);
    }
}
