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
    [InlineData(540, 960, 270, 480)]     // the canvas's own shape
    [InlineData(1600, 960, 800, 480)]    // bars left and right
    [InlineData(540, 1400, 270, 700)]    // bars above and below
    public void Taps_land_where_they_are_seen_in_any_window(int width, int height, float x, float y)
    {
        using var host = new Host();
        var plate = App.Root.Add(new Plate { Width = 100, Height = 100 });
        host.Picture(width, height).Dispose();
        App.Touches.Down(x + 20, y);
        App.Touches.Up(x + 20, y);
        host.Step();
        Assert.Equal(["press", "release", "click"], plate.Lines);
    }

    [Fact]
    public void A_drag_is_no_click_and_takes_the_touch_from_the_button()
    {
        using var host = new Host();
        var plate = new Plate { Width = 300, Height = 300 };
        var sheet = App.Root.Add(new Sheet { Width = 1000, Height = 1000, Children = [plate] });
        host.Drag(Vector2.Zero, new(0, 100));
        Assert.Equal(["press", "release"], plate.Lines);
        Assert.Equal(100, sheet.Moved.Y, 1);
    }

    [Fact]
    public void Only_the_frontmost_object_answers_and_a_group_that_does_not_interact_stays_silent()
    {
        using var host = new Host();
        var back = App.Root.Add(new Plate());
        var cover = App.Root.Add(new SceneObject { Touchable = true });
        host.TapAt(Vector2.Zero);
        cover.Destroy();
        back.Interactable = false;
        host.TapAt(Vector2.Zero);
        Assert.Empty(back.Lines);
        back.Interactable = true;
        host.TapAt(Vector2.Zero);
        Assert.Contains("click", back.Lines);
    }

    [Fact]
    public void What_is_switched_off_or_vanishes_under_a_finger_does_not_click()
    {
        using var host = new Host();
        Button first = App.Root.Add(new Button { X = -200 }), second = App.Root.Add(new Button { X = 200 });
        int clicks = 0;
        first.Clicked += () => second.Interactable = false;
        second.Clicked += () => clicks++;
        var right = App.Screen.ToPixel(new(200, 0));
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
        Touch(() => App.Root.Add(new Cover()).DestroyAfter(.1f));
        host.Step(.2f);
        Touch(() => second.Scale = 0);
        Assert.Equal(0, clicks);
        second.Scale = 1;
        // Both fingers on one button press it once.
        Touch(() => host.TapAt(new(200, 0)));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_drag_is_for_what_the_finger_went_down_on()
    {
        using var host = new Host();
        var row = new Plate { Width = 900, Height = 900 };
        var list = App.Root.Add(new Sheet { Width = 1000, Height = 1000, Children = [row] });
        host.Down(Vector2.Zero).Step();
        row.Destroy();
        var popup = App.Root.Add(new Sheet { Width = 1000, Height = 1000 });
        host.Move(new(0, 100)).Step();
        Assert.Equal((100, 0), (list.Moved.Y, popup.Moved.Y));
        list.Interactable = false;
        host.Move(new(0, 200)).Step().Up(new(0, 200)).Step();
        Assert.Equal(100, list.Moved.Y);
    }
}
