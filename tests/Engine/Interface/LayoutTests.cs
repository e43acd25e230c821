/*
 * Checks where rows, columns, grids and arc rows put their children and what size they take. Cases
 * supplies layouts with their expected corners and sizes, and Corners turns child positions into
 * distances from the layout's top left corner, so pivots do not matter. The other tests change a
 * layout and let a step, a screenshot or a call of Arrange bring it up to date before they read
 * sizes.
 */
namespace Hopreel.Tests.Engine.Interface;

public class LayoutTests
{
    static SceneObject Box(float width, float height) => new() { Width = width, Height = height };

    // The left and top edge of each active child, measured from the top left corner of the layout. Y points down.
    static (float X, float Y)[] Corners(Layout layout) =>
        [
            .. layout
                .Children.Where(child => child.Active)
                .Select(child =>
                    (child.LocalPosition.X + child.Bounds.Left - layout.Bounds.Left, -child.LocalPosition.Y + child.Bounds.Top - layout.Bounds.Top)
                ),
        ];

    public static TheoryData<Layout, (float, float)[], (float, float)> Cases()
    {
        // The layouts are built while this Host exists. It is disposed on return, and the test
        // adds them to a Host of its own.
        using var host = new Host();
        // A grid without a CellSize takes the largest child width and height. Grid(2, 10) gets
        // cells of 50 by 40, so its third child lies at x (50 - 10) / 2 = 20 and y 40 + 10 + (40 -
        // 10) / 2 = 65. In the row before it, the inactive child and the one with Anchor.Fill take
        // neither space nor a gap.
        return new()
        {
            {
                new Row(10) { Children = [Box(50, 20), Box(30, 40)] },
                [(0, 10), (60, 0)],
                (90, 40)
            },
            {
                new Row(10)
                {
                    // The children need 50 + 10 + 30 = 90, so on the right they start at 200 - 90
                    // = 110, and the second at 110 + 50 + 10 = 170.
                    Width = 200,
                    Align = Anchor.TopRight,
                    Children = [Box(50, 20), Box(30, 40)],
                },
                [(110, 0), (170, 0)],
                (200, 40)
            },
            {
                new Column(5)
                {
                    // The order is left, top, right, bottom: the width is 1 + 50 + 3 = 54 and the
                    // height 2 + 20 + 5 + 40 + 4 = 71.
                    Padding = new(1, 2, 3, 4),
                    Align = Anchor.Left,
                    Children = [Box(50, 20), Box(30, 40)],
                },
                [(1, 2), (1, 27)],
                (54, 71)
            },
            {
                new Column
                {
                    // Neither this pivot nor that of the second child may shift the result: it is
                    // still centred at (50 - 30) / 2 = 10.
                    Pivot = new(0, 1),
                    Children =
                    [
                        Box(50, 20),
                        new()
                        {
                            Pivot = Vector2.One,
                            Width = 30,
                            Height = 40,
                        },
                    ],
                },
                [(0, 0), (10, 20)],
                (50, 60)
            },
            {
                new Column
                {
                    // Stretching makes the child 90 - 2 * 5 = 80 wide, so it starts at 5. Centred
                    // at its own width it would start at 20.
                    Width = 90,
                    Stretch = true,
                    Padding = 5,
                    Children = [Box(50, 20)],
                },
                [(5, 5)],
                (90, 30)
            },
            {
                new Row(10) { Children = [Box(50, 20), new() { Active = false }, Box(30, 20), new() { Anchor = Anchor.Fill }] },
                [(0, 0), (60, 0), (0, 0)],
                (90, 20)
            },
            {
                new Grid(2, 10) { Children = [Box(50, 20), Box(30, 40), Box(10, 10)] },
                [(0, 10), (70, 0), (20, 65)],
                (110, 90)
            },
            {
                new Grid
                {
                    // Two cells and a gap take 110, and a third would need 170, so it wraps. The
                    // spare 10 units are split, which puts the first cell at 5.
                    Width = 120,
                    Gaps = new(10, 0),
                    CellSize = new(50, 30),
                    Children = [Box(50, 30), Box(50, 30), Box(50, 30)],
                },
                [(5, 0), (65, 0), (5, 30)],
                (120, 60)
            },
        };
    }

    /// <summary>
    /// The data is not listed when tests are discovered, because layouts are live objects that
    /// cannot be serialised.
    /// </summary>
    [Theory, MemberData(nameof(Cases), DisableDiscoveryEnumeration = true)]
    public void Rows_columns_and_grids_place_their_children_and_take_the_size_they_need(Layout layout, (float, float)[] corners, (float, float) size)
    {
        using var host = new Host(() => App.Root.Add(layout));
        host.Step();
        Assert.Equal(corners, Corners(layout));
        Assert.Equal(size, (layout.Size.X, layout.Size.Y));
    }

    [Fact]
    public void Growing_children_share_the_remaining_width()
    {
        using var host = new Host();
        var label = Box(10, 20);
        label.AddComponent(new LayoutElement { Grow = 1, MinWidth = 40 });
        var tab = Box(10, 20);
        tab.AddComponent(new LayoutElement { Grow = 2 });
        var row = App.Root.Add(new Row(10) { Width = 300, Children = [label, tab, Box(80, 20)] });
        host.Step();
        // Two gaps, the plain box and MinWidth leave 300 - 20 - 80 - 40 = 160 units, shared one to
        // two. The widths of 10 that the growing boxes were created with do not count.
        Assert.Equal((40 + 160 / 3f, 2 * 160 / 3f), (label.Width, tab.Width));
        row.Width = 400;
        host.Step();
        Assert.Equal(2 * 260 / 3f, tab.Width);
    }

    [Fact]
    public void A_row_keeps_the_width_that_was_set_when_its_growing_child_has_filled_it()
    {
        using var host = new Host();
        var box = new SceneObject { Width = 50 };
        var row = App.Root.Add(new Row { Width = 600, Children = [new() { Width = 100 }, new Spacer(), box] });
        host.Step();
        // Asks for a second pass while the spacer fills the row. The row must still know that its
        // 600 was set and not the result of its content.
        row.RequestLayout();
        host.Step();
        box.Width = 200;
        host.Step();
        // The box ends at the right edge, 300 from the middle, so its own middle is at 300 - 200 /
        // 2 = 200.
        Assert.Equal((600f, 200f), (row.Width, box.X));
    }

    [Fact]
    public void A_change_in_a_nested_layout_takes_effect_when_drawn_or_when_arranged_by_code()
    {
        using var host = new Host();
        var deep = Box(50, 50);
        var inner = new Row { Children = [deep, Box(10, 10)] };
        var outer = App.Root.Add(new Column(10) { Children = [inner, Box(10, 10)] });
        host.Step();
        Assert.Equal((60, 70), (outer.Width, outer.Height));

        deep.Height = 100;
        // Without a step in between, arranging the outer column must also arrange the inner row:
        // 100 + 10 + 10 = 120.
        outer.Arrange();
        Assert.Equal((60, 120), (outer.Width, outer.Height));
        deep.Active = false;
        host.TakeScreenshot(54, 96).Dispose();
        // Drawing alone applied the change: the inner row shrank to 10 by 10, and the column is 10
        // + 10 + 10 = 30 high.
        Assert.Equal((10, 30), (outer.Width, outer.Height));
        outer.Children[1].Destroy();
        outer.Arrange();
        Assert.Equal((10, 10), (outer.Width, outer.Height));
    }

    [Fact]
    public void An_arc_row_places_its_children_in_groups_or_on_an_arc()
    {
        using var host = new Host();
        var row = new ArcRow
        {
            GroupSize = 3,
            GroupGap = 20,
            Children = [.. Enumerable.Range(0, 5).Select(_ => new SceneObject())],
        };
        App.Root.Add(row);
        host.Step();
        // Objects are 100 by 100 unless told otherwise. The gap of 20 comes after the third, so
        // the row is 5 * 100 + 20 = 520 wide.
        Assert.Equal([0, 100, 200, 320, 420], row.Children.Select(child => child.X - row.Children[0].X));
        Assert.Equal(new(520, 100), row.Size);

        (row.GroupGap, row.Radius) = (0, 400);
        host.Step();
        // The angle is the arcsine of the distance from the middle over the radius: 200 / 400
        // gives 30 degrees, and 100 / 400 gives 14.5, which rounds to 14.
        Assert.Equal([30, 14, 0, -14, -30], row.Children.Select(child => MathF.Round(child.Rotation)));
        // The drop is 400 less the root of 400² - x²: 53.6 at x = 200 and 12.7 at x = 100.
        Assert.Equal([-54, -13, 0, -13, -54], row.Children.Select(child => MathF.Round(child.Y - row.Children[2].Y)));
    }
}
