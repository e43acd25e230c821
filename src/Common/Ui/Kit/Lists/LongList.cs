namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>
/// A scrolling list for any number of rows. Only the visible rows exist as objects, and a row that scrolls out of view is reused for other data. Rows
/// may differ in height, which is estimated until a row has been visible. To show a message when there are no rows, put the list into a
/// <see cref="RequestedList{TRow, TData}"/>.
/// </summary>
public sealed class LongList<TRow, TData> : KitScroll, ILocalize
    where TRow : SceneObject, IView<TData>, new()
{
    /// <summary>Rows up to this distance outside the visible part of the list are created too, because their shadows may reach into it.</summary>
    const float Overhang = 40;

    /// <summary>
    /// Maximum number of attempts to scroll to a row. The first may miss it, because the rows on the way may turn out higher or lower than estimated.
    /// </summary>
    const int MaxTries = 10;

    /// <summary>The visible rows, the topmost first.</summary>
    readonly List<TRow> shown = [];

    /// <summary>Rows that have scrolled out of view, to be used again.</summary>
    readonly Stack<TRow> spare = [];

    IReadOnlyList<TData> data = [];

    /// <summary>The height of the row for each item of the <see cref="data"/>. 0 if it has not been visible yet.</summary>
    float[] heights = [];

    /// <summary>The height of rows that have not been visible yet: the average of the others.</summary>
    float estimatedHeight;

    /// <summary>Index of the topmost visible row in the <see cref="data"/>.</summary>
    int first;

    public LongList(float width, float height, float gap = 14)
        : base(width, height)
    {
        Gap = gap;
        Content = new SceneObject("Rows") { Anchor = Anchor.TopWide };
    }

    /// <summary>The distance between two rows.</summary>
    public float Gap { get; }

    /// <summary>
    /// Returns the index of the row that <see cref="Show"/> scrolls to, such as the player's own row or the last one. Null or −1 for the start.
    /// </summary>
    public Func<IReadOnlyList<TData>, int>? StartsAt { get; set; }

    /// <summary>Whether the list stays at its end when rows are added there, as in a chat.</summary>
    public bool FollowsEnd { get; set; }

    /// <summary>Shows these rows and scrolls to the one that <see cref="StartsAt"/> returns.</summary>
    public void Show(IReadOnlyList<TData> all)
    {
        Change(all);
        ScrollTo(Math.Max(0, StartsAt?.Invoke(all) ?? 0));
    }

    /// <summary>Shows these rows and keeps the scroll position. If the list is at its end and <see cref="FollowsEnd"/>, it scrolls to the new end.</summary>
    public void Refresh(IReadOnlyList<TData> all)
    {
        bool follows = FollowsEnd && (VisibleShare == 1 || NormalisedPosition == 0);
        Change(all);
        if (follows)
            ScrollTo(all.Count - 1);
    }

    /// <summary>Shows the same data again. Call this when the rows' texts have changed, for example because the player has chosen another name.</summary>
    public void Refresh() => Refresh(data);

    public void OnLanguageSwitch() => Refresh();

    /// <summary>Scrolls a row to the middle of the visible part, or as near to it as the ends of the list allow.</summary>
    public void ScrollTo(int index)
    {
        for (int i = 0; i < MaxTries && data.Count > 0; i++)
        {
            estimatedHeight = heights.Where(static height => height > 0).DefaultIfEmpty(estimatedHeight).Average();
            SetLength();
            ScrollTo(TopOf(index) + HeightOf(index) / 2);
            if (!Place())
                break;
        }
    }

    /// <summary>Scrolls smoothly to the end of the list, wherever it is by then: rows on the way may turn out higher than estimated, or be added.</summary>
    public void ScrollToEnd() => ScrollTo(float.PositiveInfinity, smooth: true);

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        Place();
    }

    void Change(IReadOnlyList<TData> all)
    {
        data = all;
        while (shown.Count > 0 && first + shown.Count > all.Count)
            PutAside(shown.Count - 1);
        // Visible rows are kept and get the new data, so that nothing flickers.
        for (int i = 0; i < shown.Count; i++)
            ShowIn(shown[i], first + i);
        // Creates a first row to learn about how high the rows are.
        if (estimatedHeight == 0 && all.Count > 0)
        {
            shown.Add(RowFor(0));
            estimatedHeight = shown[0].Height;
            PutAside(0);
        }
        Array.Resize(ref heights, all.Count);
        Place();
    }

    /// <summary>
    /// Creates the rows that have come into view, puts aside those that have left it, and places all visible rows. Returns whether one of them was higher or
    /// lower than estimated.
    /// </summary>
    bool Place()
    {
        // Finds the visible rows by the heights that are known or estimated so far.
        float top = Content!.Y - Overhang,
            bottom = Content.Y + Viewport.Size.Y + Overhang,
            y = 0;
        int from = 0;
        for (; from < data.Count - 1 && y + HeightOf(from) < top; from++)
            y += HeightOf(from) + Gap;
        int to = from;
        for (float end = y; to < data.Count && end < bottom; to++)
            end += HeightOf(to) + Gap;

        // Puts rows aside at both ends, and adds new ones above the rows that stay.
        for (; shown.Count > 0 && first < from; first++)
            PutAside(0);
        while (first + shown.Count > to && shown.Count > 0)
            PutAside(shown.Count - 1);
        int firstKept = shown.Count > 0 ? first : from;
        for (first = firstKept; first > from; first--)
            shown.Insert(0, RowFor(first - 1));

        // Places all rows by their real heights, and adds new ones below until the view is full. If rows above those that stay turn out higher than estimated,
        // the list scrolls by the difference, so that the rows that the player sees do not move.
        bool differs = false;
        float grownAbove = 0;
        int next = from;
        for (; next < data.Count && y < bottom + grownAbove; next++)
        {
            if (next == from + shown.Count)
                shown.Add(RowFor(next));
            var row = shown[next - from];
            float growth = row.Height - HeightOf(next);
            heights[next] = row.Height;
            differs |= growth != 0;
            if (next < firstKept)
                grownAbove += growth;
            row.Y = -y;
            y += row.Height + Gap;
        }
        while (shown.Count > next - from)
            PutAside(shown.Count - 1);
        SetLength();
        if (grownAbove != 0)
            CompensateGrowth(grownAbove);
        return differs;
    }

    void SetLength() => Content!.Height = Math.Max(0, TopOf(data.Count) - Gap);

    float HeightOf(int index) => heights[index] > 0 ? heights[index] : estimatedHeight;

    float TopOf(int index)
    {
        float top = 0;
        for (int i = 0; i < index; i++)
            top += HeightOf(i) + Gap;
        return top;
    }

    TRow RowFor(int index)
    {
        if (!spare.TryPop(out var row))
            row = Content!.Add(new TRow { Anchor = Anchor.Top, Pivot = new(.5f, 1) });
        row.Active = true;
        ShowIn(row, index);
        return row;
    }

    void ShowIn(TRow row, int index)
    {
        row.Show(data[index]);
        (row as ILayout)?.Arrange();
    }

    void PutAside(int place)
    {
        shown[place].Active = false;
        spare.Push(shown[place]);
        shown.RemoveAt(place);
    }
}
