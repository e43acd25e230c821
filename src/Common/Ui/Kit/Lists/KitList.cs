namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Rows below one another that scroll. Where there may be hundreds, take a <see cref="LongList{TRow, TData}"/>.</summary>
public sealed class KitList : KitScroll
{
    public KitList(float width, float height, float gap = 14) : base(width, height) => Content = Rows = new Column(gap) { Anchor = Anchor.TopWide };

    public Column Rows { get; }
}
