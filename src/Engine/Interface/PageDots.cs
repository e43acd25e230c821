namespace Hopreel.Engine.Interface;

/// <summary>Dots for the pages of a <see cref="PagedView"/>, with the current one lit. A tap on a dot turns to its page. A single page has no dot.</summary>
public class PageDots(PagedView view, string lit, string unlit) : Row(16)
{
    protected override void OnUpdate()
    {
        int pages = view.PageCount,
            dots = pages > 1 ? pages : 0;
        while (Children.Count > dots)
            Children[^1].Destroy();
        while (Children.Count < dots)
            AddDot(Children.Count);
        for (int i = 0; i < dots; i++)
            Children[i].Children[0].Opacity = Math.Clamp(1 - MathF.Abs(view.PagePosition - i), 0, 1);
    }

    void AddDot(int page) => Add(new Button(unlit) { Silent = true, Children = [new Image(lit) { Anchor = Anchor.Fill }] }).Clicked += () => view.Page = page;
}
