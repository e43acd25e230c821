/*
 * Checks scroll views and paged views with drags, taps, the wheel and simulated time. A view from
 * List is 500 high with rows of 100, so 20 rows leave 1500 to scroll. Content.Y grows from 0 at
 * the top to that limit, while NormalisedPosition falls from 1 to 0. Glides, springs and page
 * turns advance only when the host steps, so the length of a step decides whether a test sees a
 * movement under way or at rest.
 */
namespace Hopreel.Tests.Engine.Interface;

public class ScrollTests
{
    static Button Row(int index) =>
        new()
        {
            Name = $"Row {index}",
            Width = 400,
            Height = 100,
        };

    /// <summary>
    /// Adds the view to App.Root itself, so the Host must be created first.
    /// </summary>
    static ScrollView List(int rows)
    {
        var view = new ScrollView
        {
            Width = 400,
            Height = 500,
            Content = new Column { Children = [.. Enumerable.Range(0, rows).Select(Row)] },
        };
        return App.Root.Add(view);
    }

    [Fact]
    public void A_list_follows_the_finger_glides_on_and_springs_back_when_pulled_beyond_its_end()
    {
        using var host = new Host();
        var view = List(20);
        host.Step();
        Assert.Equal(1, view.NormalisedPosition);

        // The finger rests for half a second before it lifts. The list has lost its speed by then
        // and stays at 100.
        host.Down(Vector2.Zero).Step().Move(new(0, 100)).Step(.5f);
        Assert.Equal(100, view.Content!.Y);
        host.Up(new(0, 100)).Step(.5f);
        Assert.Equal(100, view.Content.Y, 1);

        host.Drag(new(0, -200), new(0, 200), .1f);
        float thrown = view.Content.Y;
        host.Step(2);
        Assert.True(view.Content.Y > thrown + 100);

        // Pulls the list past its end, so that Content.Y exceeds 1500 for now. The two seconds
        // that follow let it spring back.
        host.Drag(new(0, -200), new(0, 1200), .5f);
        Assert.True(view.Content.Y > 1500);
        host.Step(2);
        Assert.Equal(1500, view.Content.Y, 2);
        Assert.Equal(0, view.NormalisedPosition, 4);
    }

    [Fact]
    public void Lists_and_pages_hidden_or_minimised_during_a_drag_come_to_rest_when_they_are_shown_again()
    {
        using var host = new Host();
        var list = List(20);
        var pages = new PagedView
        {
            Width = 1000,
            Height = 300,
            Y = -600,
            Children = [new(), new()],
        };
        App.Root.Add(pages);
        // The list is at its top and gets pulled down, out of its range, when the window is
        // minimised. The finger is never lifted, so the return to 0 must not wait for that.
        host.Step().Down(Vector2.Zero).Step().Move(new(0, -200)).Step().Minimise().Restore().Step(2);
        Assert.Equal(0, list.Content!.Y);

        host.Down(Vector2.Zero).Step().Move(new(0, -200)).Step();
        list.Active = false;
        host.Up(Vector2.Zero).Down(new(0, -600)).Step().Move(new(-300, -600)).Step();
        pages.Active = false;
        host.Up(Vector2.Zero).Step();
        // While hidden, both stay where the drag left them. They move back only after they are
        // shown again.
        Assert.True(list.Content!.Y < -50 && pages.PagePosition > .2f);
        list.Active = pages.Active = true;
        host.Step(2);
        // The page also returns to 0, although a drag of 300 out of 1000 would turn it after a
        // normal release.
        Assert.Equal((0, 0), (list.Content.Y, pages.PagePosition));
    }

    [Fact]
    public void Rows_out_of_view_cannot_be_tapped_and_a_tap_on_a_gliding_list_only_stops_it()
    {
        using var host = new Host();
        var view = List(20);
        var clicked = new List<string>();
        foreach (var row in view.Content!.GetAllInChildren<Button>())
            row.Clicked += () => clicked.Add(row.Name);
        // The view ends 250 units below the middle, so the second tap falls 30 units beyond it,
        // where a row lies out of view.
        host.Step().Tap("Row 2").TapAt(new(0, -280));
        Assert.Equal(["Row 2"], clicked);

        // The quick drag leaves the list gliding, and the tap catches it. The next tap finds it at
        // rest and clicks.
        host.Step(.3f).Drag(new(0, -200), new(0, 200), .1f).Step().TapAt(Vector2.Zero);
        Assert.Single(clicked);
        float stopped = view.Content.Y;
        host.Step().TapAt(Vector2.Zero);
        Assert.Equal((stopped, 2), (view.Content.Y, clicked.Count));
    }

    [Fact]
    public void Content_can_be_extended_scrolled_and_replaced_within_one_frame()
    {
        using var host = new Host();
        var view = List(3);
        int scrolledEvents = 0;
        view.Scrolled += () => scrolledEvents++;
        host.Step();
        for (int i = 0; i < 17; i++)
            view.Content!.Add(Row(i));
        // The 17 rows were added in this same frame, so the new position has to count them: 20
        // rows leave 1500 to scroll, whereas the first three fit the view.
        view.NormalisedPosition = 0;
        Assert.Equal(1500, view.Content!.Y);
        host.Step();
        // The jump is reported once, and the step neither repeats the event nor moves the content.
        Assert.Equal((1500, 1), (view.Content.Y, scrolledEvents));

        var other = new SceneObject { Width = 400, Height = 900 };
        view.Content.Active = false;
        view.Content = other;
        view.NormalisedPosition = .25f;
        // The new content has 900 - 500 = 400 units to scroll, and .25 means that a quarter is
        // left: .75 * 400 = 300.
        Assert.Equal(300, other.Y);
        App.Touches.Wheel(App.Screen.PixelWidth / 2f, App.Screen.PixelHeight / 2f, -1);
        host.Step(1);
        Assert.True(other.Y > 350);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(9, 700)] // in the middle: 950 from the top, less half the view
    [InlineData(19, 1500)]
    public void ScrollTo_jumps_to_a_row_or_glides_there_until_the_list_is_touched(int row, float place)
    {
        using var host = new Host();
        var view = List(20);
        var rows = view.Content!.Children;
        view.ScrollTo(rows[row]);
        // Centring row 0 would need 50 - 250 = -200 and row 19 would need 1950 - 250 = 1700, so
        // both are held to the range 0 to 1500.
        Assert.Equal(place, view.Content!.Y);
        view.ScrollTo(rows[10], smooth: true);
        // A smooth scroll only sets the target. Nothing moves before the next step.
        Assert.Equal(place, view.Content.Y);
        host.Step(2);
        Assert.Equal(800, view.Content.Y);

        view.ScrollTo(rows[0], smooth: true);
        host.Step(.1f).Down(Vector2.Zero).Step();
        float held = view.Content.Y;
        host.Step(1);
        // The position above 0 shows that the touch stopped the glide on its way, and the second
        // that passed did not resume it.
        Assert.Equal((true, held), (held > 0, view.Content.Y));
    }

    [Fact]
    public void The_wheel_scrolls_the_outer_list_once_the_inner_one_is_at_its_end()
    {
        using var host = new Host();
        var inner = new ScrollView
        {
            Width = 400,
            Height = 300,
            Content = new Column { Children = [Row(0), Row(1), Row(2), Row(3)] },
        };
        var outer = new ScrollView
        {
            Width = 400,
            Height = 400,
            Content = new Column { Children = [inner, Row(4), Row(5)] },
        };
        App.Root.Add(outer);
        // Turns the wheel over the middle of the window, where the inner list lies, and waits
        // until the scrolling has ended.
        void Wheel()
        {
            App.Touches.Wheel(App.Screen.PixelWidth / 2f, App.Screen.PixelHeight / 2f, -1);
            host.Step(1);
        }
        host.Step();
        Wheel();
        // Both lists have just 100 units to scroll. The first turn uses up the inner one and must
        // not pass any rest on to the outer one.
        Assert.Equal((0, 1), (inner.NormalisedPosition, outer.NormalisedPosition));
        Wheel();
        Assert.Equal((0, 0), (inner.NormalisedPosition, outer.NormalisedPosition));
    }

    [Fact]
    public void A_swipe_across_a_tenth_of_the_page_turns_it_and_a_shorter_one_does_not()
    {
        using var host = new Host();
        var view = new PagedView
        {
            Width = 1000,
            Height = 500,
            Children = [new(), new(), new(), new() { Active = false }],
        };
        App.Root.Add(view);
        host.Step();
        // Holds still for .6 seconds before lifting the finger, so that distance alone decides and
        // not speed.
        void Swipe(float by)
        {
            float start = by > 0 ? -300 : 300;
            host.Down(new(start, 0)).Step().Move(new(start + by, 0)).Step(.6f).Up(new(start + by, 0)).Step(1);
        }
        var seen = new List<int>();
        // A tenth of the page is 100 units: 90 is too short and 110 is enough. The second -500
        // stays on page 2, because the fourth page is inactive and does not count.
        foreach (float by in new[] { -90, -110, -500, -500, 110 })
        {
            Swipe(by);
            seen.Add(view.Page);
            Assert.Equal(view.Page, view.PagePosition);
        }
        Assert.Equal([0, 1, 2, 2, 1], seen);

        // Drags towards the next page, and then flings back.
        host.Down(new(300, 0)).Step().Move(new(-100, 0)).Step(.5f).Move(new(0, 0)).Step().Up(new(100, 0)).Step();
        // At release the finger is still 200 units towards page 2, but it is moving back. The
        // direction of the fling wins over the distance, and it does not turn back to page 0
        // either.
        Assert.Equal(1, view.Page);
    }

    // A fast mouse reports many small movements in each frame.
    [Theory, InlineData(1), InlineData(16)]
    public void A_short_quick_swipe_turns_the_page_however_often_the_mouse_reports_its_position(int movesPerFrame)
    {
        using var host = new Host();
        var view = new PagedView
        {
            Width = 1000,
            Height = 500,
            Children = [new(), new()],
        };
        App.Root.Add(view);
        host.Step().Down(Vector2.Zero).Step();
        // Both cases move 90 units in three frames, which is short of the 100 that turn a page by
        // distance, so the speed must do it. With 16 moves in a frame, each is under 2 units.
        for (int i = 1; i <= 3 * movesPerFrame; i++)
        {
            host.Move(new(-30f * i / movesPerFrame, 0));
            if (i % movesPerFrame == 0)
                host.Step();
        }
        host.Up(new(-90, 0)).Step();
        Assert.Equal(1, view.Page);
    }

    [Fact]
    public void A_tap_while_a_page_turns_by_itself_does_not_click_the_next_page()
    {
        using var host = new Host();
        var clicked = new List<int>();
        Button Page(int number) =>
            new()
            {
                Width = 1000,
                Height = 500,
                WhenClicked = () => clicked.Add(number),
            };
        var view = new PagedView
        {
            Width = 1000,
            Height = 500,
            AutoTurnSeconds = 4,
            Children = [Page(0), Page(1)],
        };
        App.Root.Add(view);
        // Page reads 1 while the turn is still moving, so the tap after .2 seconds comes too early
        // to click. Half a second later the page is at rest.
        host.StepUntil(() => view.Page == 1).Step(.2f).TapAt(Vector2.Zero).Step(.5f);
        Assert.Empty(clicked);
        host.TapAt(Vector2.Zero);
        Assert.Equal([1], clicked);
    }

    [Fact]
    public void Pages_turn_by_themselves_unless_touched_and_restart_at_the_first_when_refilled()
    {
        using var host = new Host();
        var view = new PagedView
        {
            Width = 0,
            Height = 500,
            AutoTurnSeconds = 4,
            Children = [new(), new(), new()],
        };
        App.Root.Add(view);
        var seen = new List<int>();
        view.PageChanged += seen.Add;
        // A view without width gives no measure for a swipe. This drag must neither fail nor turn
        // a page.
        host.Drag(Vector2.Zero, new(-30, 0)).Step(1);
        view.Width = 1000;
        // Fifteen seconds hold three turns of four seconds each, and the last one goes round to
        // the first page.
        host.Step(15);
        Assert.Equal([1, 2, 0], seen);
        host.Down(Vector2.Zero).Step(10).Up(Vector2.Zero);
        Assert.Equal(3, seen.Count);

        view.Page = 2;
        host.Step(1);
        // The page being shown disappears, so the view falls back to the last one left.
        view.Children[2].Destroy();
        host.Step();
        Assert.Equal(1, view.Page);
        view.DestroyChildren();
        // The view goes through a frame without pages, and the pages added after that start at 0.
        host.Step();
        view.Add(new(), new());
        Assert.Equal(0, view.Page);
    }
}
