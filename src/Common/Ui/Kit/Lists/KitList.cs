namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A column of rows that scrolls. For hundreds of rows use a <see cref="LongList{TRow, TData}"/>.</summary>
public sealed class KitList : KitScroll
{
    public KitList(float width, float height, float gap = 14)
        : base(width, height) => Content = Rows = new Column(gap) { Anchor = Anchor.TopWide };

    public Column Rows { get; }
}
