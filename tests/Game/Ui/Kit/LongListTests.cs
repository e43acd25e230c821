/*
 * Drives a LongList whose items carry their own number and height, so that a test can tell from a
 * row alone which item it shows and where it should lie. InView picks the rows that overlap the
 * list's height, TopOf and MiddleOf measure them, and AssertFilled checks that they cover the list
 * without a hole. The tests scroll, refresh or drag and then measure again.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public sealed class LongListTests : IDisposable
{
    const float Height = 1000;

    readonly Host host = new();
    /// <summary>
    /// Must stay below host: field initialisers run in order, and the list is added to the root of
    /// that Host.
    /// </summary>
    readonly LongList<Line, (int Number, float Height)> list = App.Root.Add(new LongList<Line, (int, float)>(400, Height, gap: 10));

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_list_shows_thousands_of_items_with_a_few_reused_rows()
    {
        list.Show([.. Enumerable.Range(0, 5000).Select(number => (number, 90f))]);
        AssertFilled();
        foreach (float place in new[] { 1, .5f, .501f, .49f, 0, .2f })
        {
            list.NormalisedPosition = place;
            host.Step();
            AssertFilled();
        }
        // A row and its gap take 90 + 10, so about ten fit into 1000. The upper limit shows that
        // rows are reused.
        Assert.InRange(list.Content!.Children.Count, 11, 14);
        list.Show([]);
        Assert.Empty(InView());
    }

    [Fact]
    public void The_list_can_start_at_or_scroll_to_any_row_even_if_rows_differ_in_height()
    {
        (list.StartsAt, list.FollowsEnd) = (all => all.Count - 1, true);
        // Two rows of 40 and 77 do not fill the list. Twenty do, so the refresh has to move to the
        // new end.
        list.Show(Uneven(2));
        list.Refresh(Uneven(20));
        Assert.Equal(19, InView().Last().Number);
        list.Show(Uneven(300));
        Assert.Equal(299, InView().Last().Number);
        AssertFilled();

        list.Refresh(Uneven(302));
        Assert.Equal(301, InView().Last().Number);
        list.ScrollTo(150);
        Assert.Equal(Height / 2, MiddleOf(150), .5f);
        // The list was scrolled away from its end, so the added rows must not pull it along.
        list.Refresh(Uneven(304));
        Assert.Equal(Height / 2, MiddleOf(150), .5f);

        list.ScrollTo(295);
        list.Refresh([.. Uneven(304), (304, 450), (305, 450), (306, 450)]);
        list.ScrollToEnd();
        host.Step(2);
        Assert.Equal(0, list.NormalisedPosition);
    }

    [Fact]
    public void Visible_rows_follow_the_finger_while_rows_of_unknown_height_appear_above_them()
    {
        list.Show(Uneven(300));
        list.ScrollTo(200);
        host.Step().Down(Vector2.Zero).Move(new(0, -20)).Step();
        for (int y = -40; y > -800; y -= 20)
        {
            int seen = InView().First().Number;
            // Measured anew in each round, because another row may have become the topmost. The
            // finger goes down by 20 and the row has to follow by as much.
            float before = MiddleOf(seen);
            host.Move(new(0, y)).Step();
            Assert.Equal(before + 20, MiddleOf(seen), .5f);
            AssertFilled();
        }
    }

    /// <summary>
    /// Heights run from 40 to at most 339: row 8 gets 40 + 296 = 336, row 9 gets 40 + 33 = 73.
    /// </summary>
    static (int, float)[] Uneven(int count) => [.. Enumerable.Range(0, count).Select(number => (number, 40f + number * 37 % 300))];

    // The visible rows, from top to bottom.
    Line[] InView() => [.. list.Content!.Children.Cast<Line>().Where(row => row.Active && TopOf(row) < Height && TopOf(row) + row.Height > 0).OrderBy(TopOf)];

    /// <summary>
    /// Allows one gap of 10 at either edge. Between neighbours the numbers must rise by one and the
    /// distance, rounded against float errors, must be 10.
    /// </summary>
    void AssertFilled()
    {
        var rows = InView();
        Assert.True(TopOf(rows[0]) <= 10 && TopOf(rows[^1]) + rows[^1].Height >= Height - 10);
        for (int i = 1; i < rows.Length; i++)
            Assert.Equal((rows[i - 1].Number + 1, 10), (rows[i].Number, MathF.Round(TopOf(rows[i]) - TopOf(rows[i - 1]) - rows[i - 1].Height)));
    }

    /// <summary>
    /// Single throws if the row is not in view, so the 0 is never returned.
    /// </summary>
    float MiddleOf(int number) => InView().Single(row => row.Number == number) is var row ? TopOf(row) + row.Height / 2 : 0;

    // How far below the upper edge of the list the row begins.
    float TopOf(Line row) => -row.Y - list.Content!.Y;

    sealed class Line : SceneObject, IView<(int Number, float Height)>
    {
        public int Number;

        /// <summary>
        /// Height is the inherited height of the row here, not the constant of the outer class.
        /// </summary>
        public void Show((int Number, float Height) data) => (Number, Height) = data;
    }
}
