namespace Hopreel.Game.Ui.Kit.Lists;

/// <summary>Rows below one another that scroll, with a bar beside them that says where one is.</summary>
public sealed class KitList : ScrollView
{
    public KitList(float width, float height, float gap = 14)
    {
        (Width, Height) = (width, height);
        Content = Rows = new Column(gap) { Anchor = Anchor.TopWide };
        Add(new ScrollBar(this, "kit/scroll-track", "kit/scroll-thumb") { Anchor = Anchor.RightTall, X = 16, Width = 20 });
    }

    public Column Rows { get; }
}
