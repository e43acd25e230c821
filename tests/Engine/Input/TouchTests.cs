/*
 * Checks how touches become presses, releases, clicks and drags on scene objects. Each test
 * creates a Host, adds objects to App.Root, sends touches through the host or App.Touches, and
 * steps frames so that they are handled. Plate logs the calls it receives in order and Sheet adds
 * up the movement it is dragged by, so the asserts look at what the objects were told.
 */
namespace Hopreel.Tests.Engine.Input;

public class TouchTests
{
    sealed class Plate : SceneObject, IPressable
    {
        public List<string> Lines = [];

        public Plate() => Touchable = true;

        void IPressable.Press(Touch touch) => Lines.Add("press");

        void IPressable.Release(Touch touch) => Lines.Add("release");

        void IPressable.Click(Touch touch) => Lines.Add("click");
    }

    /// <summary>
    /// Accepts every drag. The start has a delta of its own, so Moved is the full distance only if
    /// DragStart adds it as well as Drag.
    /// </summary>
    sealed class Sheet : SceneObject, IDraggable
    {
        public Vector2 Moved;

        public Sheet() => Touchable = true;

        bool IDraggable.WantsDrag(Touch touch) => true;

        void IDraggable.DragStart(Touch touch) => Moved += touch.Delta;

        void IDraggable.Drag(Touch touch) => Moved += touch.Delta;

        void IDraggable.DragEnd(Touch touch) { }
    }

    [Theory]
    [InlineData(540, 960, 270, 480)] // the canvas's own shape
    [InlineData(1600, 960, 800, 480)] // bars left and right
    [InlineData(540, 1400, 270, 700)] // bars above and below
    public void A_tap_hits_the_object_shown_at_that_point_in_a_window_of_any_shape(int width, int height, float x, float y)
    {
        using var host = new Host();
        var plate = App.Root.Add(new Plate { Width = 100, Height = 100 });
        // This comes before the touches because they are given in pixels of a window of this size.
        host.TakeScreenshot(width, height).Dispose();
        // In the three shapes the canvas is shown at half size, so 20 pixels are 40 units. That is
        // still inside the plate, which reaches 50 units from its middle.
        App.Touches.Down(x + 20, y);
        App.Touches.Up(x + 20, y);
        host.Step();
        Assert.Equal(["press", "release", "click"], plate.Lines);
    }

    [Fact]
    public void Dragging_a_sheet_by_a_button_on_it_releases_the_button_without_a_click()
    {
        using var host = new Host();
        var plate = new Plate { Width = 300, Height = 300 };
        var sheet = new Sheet
        {
            Width = 1000,
            Height = 1000,
            Children = [plate],
        };
        App.Root.Add(sheet);
        host.Drag(Vector2.Zero, new(0, 100));
        Assert.Equal(["press", "release"], plate.Lines);
        Assert.Equal(100, sheet.Moved.Y, 1);
    }

    [Fact]
    public void A_tap_reaches_only_the_frontmost_object_and_only_if_it_is_interactable()
    {
        using var host = new Host();
        var back = App.Root.Add(new Plate());
        // The cover handles no presses. Being touchable and in front is enough to keep the tap
        // from the plate.
        var cover = App.Root.Add(new SceneObject { Touchable = true });
        host.TapAt(Vector2.Zero);
        cover.Destroy();
        back.Interactable = false;
        host.TapAt(Vector2.Zero);
        // Covers two taps: the first was stopped by the cover, and the second met a plate that was
        // not interactable.
        Assert.Empty(back.Lines);
        back.Interactable = true;
        host.TapAt(Vector2.Zero);
        Assert.Contains("click", back.Lines);
    }

    [Fact]
    public void A_button_disabled_covered_hidden_or_minimised_while_pressed_does_not_click()
    {
        using var host = new Host();
        Button first = App.Root.Add(new Button { X = -200 }),
            second = App.Root.Add(new Button { X = 200 });
        int clicks = 0;
        first.Clicked += () => second.Interactable = false;
        second.Clicked += () => clicks++;
        var right = App.Screen.ToPixel(new(200, 0));
        // Holds finger 1 on the second button while the change happens, then lifts it. The first
        // step lets the button take the press before anything changes. Id 1 keeps this finger
        // apart from the one that host.TapAt uses.
        void Touch(Action change)
        {
            App.Touches.Down(right.X, right.Y, id: 1);
            host.Step();
            change();
            App.Touches.Up(right.X, right.Y, id: 1);
            host.Step();
        }
        Touch(() => host.TapAt(new(-200, 0)));
        second.Interactable = true;
        Touch(() => App.Root.Add(new ScreenOverlay()).DestroyAfter(.1f));
        // Lets the overlay's .1 seconds run out, so that it no longer covers the button in the
        // next case.
        host.Step(.2f);
        Touch(() => second.Scale = 0);
        second.Scale = 1;
        Touch(() => host.Minimise().Restore());
        // Stands for all four cases: disabled by the first button's click, covered by an overlay,
        // scaled to nothing, and minimised.
        Assert.Equal(0, clicks);
        // Two fingers on one button click it only once.
        Touch(() => host.TapAt(new(200, 0)));
        Assert.Equal(1, clicks);
        // If the window never learns that the first touch has ended, only the second one clicks.
        Touch(() => App.Touches.Down(right.X, right.Y, id: 1));
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void The_second_half_of_a_double_click_does_not_reach_what_the_first_has_uncovered()
    {
        using var host = new Host();
        int clicks = 0;
        App.Root.Add(new Button { WhenClicked = () => clicks++ });
        var window = App.Root.Add(new ScreenOverlay());
        window.Tapped += window.Destroy;
        // The window is gone after the first tap, yet a tap about .3 seconds later must not reach
        // the button behind it. The tap that follows .1 seconds after that does click, so a
        // swallowed tap does not start the wait again.
        host.TapAt(Vector2.Zero).Step(.3f).TapAt(Vector2.Zero);
        Assert.Equal(0, clicks);
        host.Step(.1f).TapAt(Vector2.Zero);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_drag_moves_the_list_it_started_on_even_if_a_popup_opens_in_front()
    {
        using var host = new Host();
        var row = new Plate { Width = 900, Height = 900 };
        var list = new Sheet
        {
            Width = 1000,
            Height = 1000,
            Children = [row],
        };
        App.Root.Add(list);
        host.Down(Vector2.Zero).Step();
        // The finger went down on the row. With the row gone, the list behind it still has to
        // receive the drag, and not the popup, which now lies in front at the same place.
        row.Destroy();
        var popup = App.Root.Add(new Sheet { Width = 1000, Height = 1000 });
        host.Move(new(0, 100)).Step();
        Assert.Equal((100, 0), (list.Moved.Y, popup.Moved.Y));
        // Switching the list off ends its part in the drag: the finger moves another 100 units,
        // but Moved stays at 100.
        list.Interactable = false;
        host.Move(new(0, 200)).Step().Up(new(0, 200)).Step();
        Assert.Equal(100, list.Moved.Y);
    }
}
