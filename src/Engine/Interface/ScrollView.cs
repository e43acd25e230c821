namespace Hopreel.Engine.Interface;

/// <summary>
/// Shows a part of longer content, which is scrolled by finger or mouse wheel. The content glides on after a swipe, and can be pulled a little
/// beyond its ends. The scroll position is the content's own Y, so other code may read and change it.
/// </summary>
public class ScrollView : Image, IDraggable, IScrollable
{
    // The speed that one notch of the mouse wheel adds, in canvas units per second.
    const float SpeedPerNotch = 1100;

    // While the content moves faster than this, a tap only stops it, and presses nothing. In canvas units per second.
    const float MaxTapSpeed = 250;

    // Gliding content stops when it is slower than this. In canvas units per second.
    const float MinSpeed = 6;

    // The share of its speed that gliding content still has after a second.
    const float SpeedKept = .09f;

    // How far the content can be pulled beyond its ends, in canvas units.
    const float MaxOverscroll = 240;

    SceneObject viewport = null!;
    SceneObject? content;
    float pull,
        speed,
        last;

    // Where the content scrolls to by itself. May lie beyond the ends of the content, because the content may still grow on the way.
    float? goal;

    bool isDragged;

    public ScrollView()
    {
        Touchable = true;
        Viewport = new SceneObject("Viewport") { Anchor = Anchor.Fill };
    }

    /// <summary>Raised when the content has moved, whether by the player or by code.</summary>
    public event Action? Scrolled;

    /// <summary>The object that contains the content and clips it. Setting another viewport does not remove the old one.</summary>
    public SceneObject Viewport
    {
        get => viewport;
        set
        {
            viewport = value;
            value.ClipRadius ??= 0;
            if (value.Parent == null)
                Add(value);
        }
    }

    /// <summary>The object that is scrolled. Setting other content does not remove the old content.</summary>
    public SceneObject? Content
    {
        get => content;
        set
        {
            content = value;
            Stop();
            if (value == null)
                return;
            var held = value.Anchor;
            var start = new Anchor(held.Min with { Y = 1 }, held.Max with { Y = 1 });
            if (held != start)
                value.Anchor = start;
            value.Pivot = new(.5f, 1);
            value.CullsChildren = true;
            if (value.Parent == null)
                viewport.Add(value);
        }
    }

    /// <summary>The scroll position, from 0 at the bottom to 1 at the top.</summary>
    public float NormalisedPosition
    {
        get => Length > 0 ? 1 - Math.Clamp(Offset / Length, 0, 1) : 1;
        set
        {
            Stop();
            Offset = Length * (1 - value);
        }
    }

    /// <summary>How much of the content is visible at a time, up to 1 for all of it.</summary>
    public float VisibleShare => Length > 0 ? viewport.Size.Y / (viewport.Size.Y + Length) : 1;

    // How far the content is scrolled from its start, in canvas units.
    float Offset
    {
        get => content?.Y ?? 0;
        set
        {
            if (content != null)
                content.Y = value;
        }
    }

    // The largest offset: how much longer the content is than the viewport.
    float Length
    {
        get
        {
            // Arranges the content first, so that its length includes the rows that were added in this frame.
            (content as Layout)?.Arrange();
            return content == null ? 0 : Math.Max(0, content.Size.Y - viewport.Size.Y);
        }
    }

    /// <summary>Scrolls a row, or any other object in the content, to the middle of the view, or as near to it as the ends of the content allow.</summary>
    /// <param name="smooth">Whether to scroll smoothly instead of at once.</param>
    public void ScrollTo(SceneObject row, bool smooth = false)
    {
        // Arranges the content first, because rows that were added in this frame have no positions yet.
        (content as Layout)?.Arrange();
        float middle = row.Bounds.MidY;
        for (var at = row; at != null && at != content; at = at.Parent)
            middle -= at.LocalPosition.Y;
        ScrollTo(middle, smooth);
    }

    /// <summary>Scrolls the point at the given distance from the start of the content to the middle of the view.</summary>
    /// <inheritdoc cref="ScrollTo(SceneObject, bool)"/>
    public void ScrollTo(float place, bool smooth = false)
    {
        Stop();
        float offset = place - viewport.Size.Y / 2;
        if (smooth)
            goal = offset;
        else
            Offset = Math.Clamp(offset, 0, Length);
    }

    /// <summary>Keeps the visible part of the content in place after the part before it has grown. Also works during a drag.</summary>
    protected void CompensateGrowth(float growth)
    {
        Offset += growth;
        (last, pull, goal) = (last + growth, pull + growth, goal + growth);
    }

    bool IDraggable.WantsDrag(Touch touch)
    {
        var way = touch.Position - touch.Start;
        return Length > 0 && MathF.Abs(way.Y) >= MathF.Abs(way.X);
    }

    void IDraggable.DragStart(Touch touch)
    {
        isDragged = true;
        goal = null;
        pull = Offset;
        ((IDraggable)this).Drag(touch);
    }

    void IDraggable.Drag(Touch touch)
    {
        pull += touch.Delta.Y;
        float nearest = Math.Clamp(pull, 0, Length),
            beyond = pull - nearest;
        // Beyond the ends, the content follows the finger less and less.
        Offset = nearest + MaxOverscroll * beyond / (MaxOverscroll + MathF.Abs(beyond));
    }

    void IDraggable.DragEnd(Touch touch) => isDragged = false;

    bool IScrollable.Scroll(float notches)
    {
        if (!IsInteractableInTree || (notches > 0 ? Offset <= 0 : Offset >= Length))
            return false;
        goal = null;
        speed -= notches * SpeedPerNotch;
        return true;
    }

    protected override void OnEnable() => App.Touches.Began += StopOnTouch;

    protected override void OnDisable()
    {
        App.Touches.Began -= StopOnTouch;
        isDragged = false;
        Stop();
    }

    protected override void OnLateUpdate()
    {
        float delta = App.Clock.RealDelta;
        if (isDragged)
            speed += ((Offset - last) / delta - speed) * .4f;
        else if (speed != 0 || goal != null || Offset < 0 || Offset > Length)
            Glide(delta);
        // Ignores taps on rows while the content moves fast, because such a tap is meant to stop the content, not to press the row under the finger.
        viewport.Interactable = isDragged || MathF.Abs(speed) < MaxTapSpeed;

        if (Offset == last)
            return;
        last = Offset;
        Scrolled.Raise();
    }

    void Glide(float delta)
    {
        float nearest = Math.Clamp(goal ?? Offset, 0, Length);
        if (goal != null || nearest != Offset)
        {
            var spring = new Spring(Offset) { Velocity = speed };
            if (!spring.Step(nearest, .45f, 0, delta))
                goal = null;
            (Offset, speed) = (spring.Value, spring.Velocity);
            return;
        }
        Offset += speed * delta;
        speed *= MathF.Pow(SpeedKept, delta);
        if (MathF.Abs(speed) < MinSpeed)
            speed = 0;
    }

    void StopOnTouch(Touch touch)
    {
        if (viewport.Contains(touch.Position))
            Stop();
    }

    void Stop()
    {
        speed = 0;
        goal = null;
    }
}
