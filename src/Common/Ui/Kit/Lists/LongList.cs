namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>
/// A row for each piece of data, however many there are: only those in view exist, and what leaves it shows what comes next.
/// Each is as high as it needs, which is known once it was seen. An <see cref="AskedList{TRow, TData}"/> around it says when there is none.
/// </summary>
public sealed class LongList<TRow, TData> : KitScroll where TRow : SceneObject, IView<TData>, new()
{
    /// <summary>How far beyond the edges rows are there already: shadows may reach out of them.</summary>
    const float Overhang = 40;

    /// <summary>Rows on the way to a place turn out higher or lower than thought, so it is looked for again.</summary>
    const int MostTries = 10;

    readonly List<TRow> shown = [];
    readonly Stack<TRow> spare = [];
    IReadOnlyList<TData> data = [];
    float[] heights = [];
    float usualHeight;
    int first;

    public LongList(float width, float height, float gap = 14) : base(width, height)
    {
        Gap = gap;
        Content = new SceneObject("Rows") { Anchor = Anchor.TopWide };
    }

    /// <summary>Between one row and the next.</summary>
    public float Gap { get; }

    /// <summary>Which row is to be in view at first, such as the player's own or the last one; −1 or nothing for the start.</summary>
    public Func<IReadOnlyList<TData>, int>? StartsAt { get; set; }

    /// <summary>Shows these, from where the list starts.</summary>
    public void Show(IReadOnlyList<TData> all)
    {
        Change(all);
        ScrollTo(Math.Max(0, StartsAt?.Invoke(all) ?? 0));
    }

    /// <summary>Shows these where the player has scrolled to. Who is at the end of a list that starts there follows what is added.</summary>
    public void Refresh(IReadOnlyList<TData> all)
    {
        bool follows = (VisibleShare == 1 || NormalisedPosition == 0) && StartsAt?.Invoke(all) == all.Count - 1;
        Change(all);
        if (follows) ScrollTo(all.Count - 1);
    }

    /// <summary>Brings a row to the middle, or as near to it as the ends allow. One that has yet to come counts as the last.</summary>
    /// <param name="glide">Whether the player sees the way there.</param>
    public void ScrollTo(int index, bool glide = false)
    {
        index = Math.Min(index, data.Count - 1);
        for (int i = 0; i < MostTries && data.Count > 0; i++)
        {
            usualHeight = heights.Where(static height => height > 0).DefaultIfEmpty(usualHeight).Average();
            SetLength();
            ScrollTo(TopOf(index) + HeightOf(index) / 2, glide);
            if (glide || !Place()) break;
        }
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        Place();
    }

    void Change(IReadOnlyList<TData> all)
    {
        data = all;
        while (shown.Count > 0 && first + shown.Count > all.Count) PutAside(shown.Count - 1);
        // Those in view stay, so that nothing flickers.
        for (int i = 0; i < shown.Count; i++) ShowIn(shown[i], first + i);
        if (usualHeight == 0 && all.Count > 0)
        {
            shown.Add(RowFor(0));
            usualHeight = shown[0].Height;
            PutAside(0);
        }
        Array.Resize(ref heights, all.Count);
        Place();
    }

    /// <summary>Puts rows where one looks. Returns whether one turned out to be higher or lower than thought.</summary>
    bool Place()
    {
        float top = Content!.Y - Overhang, bottom = Content.Y + Viewport.Size.Y + Overhang, y = 0, moved = 0;
        int from = 0, to;
        for (; from < data.Count - 1 && y + HeightOf(from) < top; from++) y += HeightOf(from) + Gap;
        float end = y;
        for (to = from; to < data.Count && end < bottom; to++) end += HeightOf(to) + Gap;

        for (; shown.Count > 0 && first < from; first++) PutAside(0);
        while (first + shown.Count > to && shown.Count > 0) PutAside(shown.Count - 1);
        int held = shown.Count > 0 ? first : from;
        for (first = held; first > from; first--) shown.Insert(0, RowFor(first - 1));

        bool isNew = false;
        int next = from;
        for (; next < data.Count && y < bottom + moved; next++)
        {
            if (next == from + shown.Count) shown.Add(RowFor(next));
            var row = shown[next - from];
            float growth = row.Height - HeightOf(next);
            heights[next] = row.Height;
            isNew |= growth != 0;
            if (next < held) moved += growth;
            row.Y = -y;
            y += row.Height + Gap;
        }
        while (shown.Count > next - from) PutAside(shown.Count - 1);
        SetLength();
        if (moved != 0) Follow(moved);
        return isNew;
    }

    void SetLength() => Content!.Height = Math.Max(0, TopOf(data.Count) - Gap);

    float HeightOf(int index) => heights[index] > 0 ? heights[index] : usualHeight;

    float TopOf(int index)
    {
        float top = 0;
        for (int i = 0; i < index; i++) top += HeightOf(i) + Gap;
        return top;
    }

    TRow RowFor(int index)
    {
        if (!spare.TryPop(out var row)) row = Content!.Add(new TRow { Anchor = Anchor.Top, Pivot = new(.5f, 1) });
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
