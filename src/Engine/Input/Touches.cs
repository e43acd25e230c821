namespace Hopreel.Engine.Input;

/// <summary>Collects mouse and finger events from the window, and delivers them once a frame to the objects that they concern.</summary>
public sealed class Touches
{
    /// <summary>How far a touch must move to become a drag, in canvas units.</summary>
    const float MinDragDistance = 20;

    /// <summary>
    /// A press at the same place within this many seconds after a click is the second half of a double click. Most desktops allow half a second from press to
    /// press, and the first press itself takes about a tenth.
    /// </summary>
    const float DoubleClickSeconds = .4f;

    enum Step
    {
        Down,
        Move,
        Up,
        Cancel,
    }

    readonly Queue<(Step Step, int Id, Vector2 Pixel)> waiting = [];
    readonly Dictionary<int, Touch> touches = [];
    (IPressable? Target, Vector2 Position, double Time) lastClick;

    /// <summary>Raised for every new touch, whatever object it hits.</summary>
    public event Action<Touch>? Began;

    /// <summary>Whether a finger is on the screen, or the mouse button is down.</summary>
    public bool IsAnyDown => touches.Count > 0;

    public void Down(float x, float y, int id = 0) => waiting.Enqueue((Step.Down, id, new(x, y)));

    public void Move(float x, float y, int id = 0) => waiting.Enqueue((Step.Move, id, new(x, y)));

    public void Up(float x, float y, int id = 0) => waiting.Enqueue((Step.Up, id, new(x, y)));

    /// <summary>Ends a touch without a click, because the system now uses the finger itself, such as for a gesture.</summary>
    public void Cancel(int id) => waiting.Enqueue((Step.Cancel, id, default));

    /// <summary>Turns the mouse wheel at a pixel of the window; up is positive. Scrolls the innermost object there that can still scroll that way.</summary>
    public void Wheel(float x, float y, float notches) =>
        App.Current.Post(() =>
        {
            for (var at = ObjectAt(App.Screen.ToCanvas(x, y)); at != null; at = at.Parent)
                if (at.Get<IScrollable>() is { } scrollable && scrollable.Scroll(notches))
                    return;
        });

    /// <summary>Whether a touch that began within this object is still going on.</summary>
    public bool HasTouchOn(IDraggable target)
    {
        foreach (var touch in touches.Values)
            if (touch.Draggables.Contains(target))
                return true;
        return false;
    }

    /// <summary>Returns the topmost touchable object at a canvas point, or null.</summary>
    public static SceneObject? ObjectAt(Vector2 point) => Topmost(App.Root, point);

    internal void Deliver()
    {
        while (waiting.TryDequeue(out var next))
        {
            var point = App.Screen.ToCanvas(next.Pixel.X, next.Pixel.Y);
            try
            {
                if (next.Step == Step.Down)
                    Begin(next.Id, point);
                else if (!touches.TryGetValue(next.Id, out var touch))
                    continue;
                else if (next.Step == Step.Cancel)
                    Finish(touch, clicks: false);
                else
                {
                    Follow(touch, point);
                    if (next.Step == Step.Up)
                        Finish(touch);
                }
            }
            catch (Exception e)
            {
                App.Log.Error("touch", e);
            }
        }
    }

    /// <summary>Ends all current touches without a click, such as when the window is minimised.</summary>
    internal void CancelAll()
    {
        foreach (var touch in touches.Values.ToArray())
            App.Current.CallSafely(() => Finish(touch, clicks: false));
    }

    void Begin(int id, Vector2 point)
    {
        if (touches.TryGetValue(id, out var unfinished))
            Finish(unfinished, clicks: false);
        var touch = new Touch
        {
            Id = id,
            Position = point,
            Start = point,
        };
        touches[id] = touch;
        Began.Raise(touch);

        var under = ObjectAt(point);
        for (var at = under; at != null; at = at.Parent)
            if (at.Get<IDraggable>() is { } draggable)
                touch.Draggables.Add(draggable);
        // Also ignores a press on an object that another finger is already pressing.
        if (under?.GetInParents<IPressable>() is not { } pressed || !CanRespond(pressed) || touches.Values.Any(other => other.Pressed == pressed))
            return;
        // The second half of a double click must not reach what has appeared there since the first, such as an icon behind a window that has closed.
        if (
            lastClick.Target is { } clicked
            && clicked != pressed
            && App.Clock.RealNow < lastClick.Time + DoubleClickSeconds
            && Vector2.Distance(point, lastClick.Position) < MinDragDistance
        )
            return;
        touch.Pressed = pressed;
        pressed.Press(touch);
    }

    void Follow(Touch touch, Vector2 point)
    {
        touch.Delta = point - touch.Position;
        touch.Position = point;
        if (touch.Delta == Vector2.Zero)
            return;

        if (touch.Dragged != null)
        {
            if (CanRespond(touch.Dragged))
                touch.Dragged.Drag(touch);
            return;
        }
        if (Vector2.Distance(touch.Start, point) < MinDragDistance)
            return;
        var wanting = touch.Draggables.Find(draggable => CanRespond(draggable) && draggable.WantsDrag(touch));
        if (wanting == null || touches.Values.Any(other => other.Dragged == wanting))
            return;

        // The button on which the drag began is released, without a click.
        if (touch.Pressed != null && !ReferenceEquals(touch.Pressed, wanting))
        {
            touch.Pressed.Release(touch);
            touch.Pressed = null;
        }
        touch.Dragged = wanting;
        touch.Delta = point - touch.Start;
        wanting.DragStart(touch);
    }

    void Finish(Touch touch, bool clicks = true)
    {
        touches.Remove(touch.Id);
        if (touch.Dragged is Component { IsRunning: true })
            touch.Dragged.DragEnd(touch);
        if (touch.Pressed == null)
            return;
        touch.Pressed.Release(touch);
        if (!clicks || touch.Dragged != null || !CanRespond(touch.Pressed))
            return;
        var under = ObjectAt(touch.Position)?.GetInParents<IPressable>();
        if (!ReferenceEquals(under, touch.Pressed))
            return;
        lastClick = (touch.Pressed, touch.Position, App.Clock.RealNow);
        touch.Pressed.Click(touch);
    }

    // Returns whether an object still responds to a touch. It may have been disabled or destroyed since the touch began.
    static bool CanRespond(object target) => target is Component { IsRunning: true, Object.IsInteractableInTree: true };

    static SceneObject? Topmost(SceneObject at, Vector2 point)
    {
        if (!at.IsActiveInTree || at.ScaleX == 0 || at.ScaleY == 0 || at.ClipRadius != null && !at.Contains(point))
            return null;
        for (int i = at.Children.Count - 1; i >= 0; i--)
            if (Topmost(at.Children[i], point) is { } found)
                return found;
        return at.Touchable && at.Contains(point) ? at : null;
    }
}
