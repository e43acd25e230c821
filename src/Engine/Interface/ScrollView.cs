namespace Hopreel.Engine.Interface;

/// <summary>
/// A window on content that is longer than it, moved by finger or wheel: it glides on, and gives at the ends.
/// The content's own Y (X in a horizontal one) says how far it is scrolled, so other code may read and move it.
/// </summary>
public class ScrollView : Image, IDraggable, IScrollable
{
    // Canvas units a second.
    const float WheelPush = 1100, TooFastToTap = 250, Slowest = 6;

    // What is left of the speed after a second of gliding, and how far content can be pulled beyond its end.
    const float SpeedKept = .09f, Give = 240;

    SceneObject viewport = null!;
    SceneObject? content;
    float pull, speed, last;
    float? goal;
    bool isDragged;

    public ScrollView()
    {
        Touchable = true;
        Viewport = new SceneObject("Viewport") { Anchor = Anchor.Fill };
    }

    /// <summary>Raised whenever the content has moved, whatever moved it.</summary>
    public event Action? Scrolled;

    /// <summary>Whether it scrolls sideways instead of up and down.</summary>
    public bool Horizontal { get; init; }

    /// <summary>Whether content gives at its ends.</summary>
    public bool Elastic { get; init; } = true;

    /// <summary>What cuts the content off. Another one may take its place at any time; the old one stays as it is.</summary>
    public SceneObject Viewport
    {
        get => viewport;
        set
        {
            viewport = value;
            value.ClipRadius ??= 0;
            if (value.Parent == null) Add(value);
        }
    }

    /// <summary>What is scrolled. Another one may take its place at any time; the old one stays where it was.</summary>
    public SceneObject? Content
    {
        get => content;
        set
        {
            content = value;
            Stop();
            if (value == null) return;
            var held = value.Anchor;
            var start = Horizontal ? new Anchor(held.Min with { X = 0 }, held.Max with { X = 0 }) : new Anchor(held.Min with { Y = 1 }, held.Max with { Y = 1 });
            if (held != start) value.Anchor = start;
            value.Pivot = Horizontal ? new(0, .5f) : new(.5f, 1);
            value.SkipsUnseen = true;
            if (value.Parent == null) viewport.Add(value);
        }
    }

    /// <summary>How far it is scrolled: from 0 at the bottom to 1 at the top, or from left to right.</summary>
    public float NormalisedPosition
    {
        get
        {
            float share = Length > 0 ? Math.Clamp(Offset / Length, 0, 1) : 0;
            return Horizontal ? share : 1 - share;
        }
        set
        {
            Stop();
            Offset = Length * (Horizontal ? value : 1 - value);
        }
    }

    /// <summary>The part of the content that shows, 1 for all of it.</summary>
    public float VisibleShare => Length > 0 ? Along(viewport) / (Along(viewport) + Length) : 1;

    // How far the content is scrolled from its start.
    float Offset
    {
        get => content == null ? 0 : Horizontal ? -content.X : content.Y;
        set
        {
            if (content == null) return;
            if (Horizontal) content.X = -value;
            else content.Y = value;
        }
    }

    // How far it can be scrolled.
    float Length
    {
        get
        {
            // Rows added a moment ago count.
            (content as Layout)?.Arrange();
            return content == null ? 0 : Math.Max(0, Along(content) - Along(viewport));
        }
    }

    /// <summary>Brings a row, or anything else in the content, to the middle, or as near to it as the ends allow.</summary>
    /// <param name="glide">Whether the player sees the way there.</param>
    public void ScrollTo(SceneObject row, bool glide = false)
    {
        // Rows added a moment ago have their places only then.
        (content as Layout)?.Arrange();
        float middle = Horizontal ? row.Bounds.MidX : row.Bounds.MidY;
        for (var at = row; at != null && at != content; at = at.Parent) middle += Horizontal ? at.LocalPosition.X : -at.LocalPosition.Y;
        ScrollTo(middle, glide);
    }

    /// <summary>Brings a place, so far from the start of the content, to the middle.</summary>
    /// <inheritdoc cref="ScrollTo(SceneObject, bool)"/>
    public void ScrollTo(float place, bool glide = false)
    {
        Stop();
        float offset = Math.Clamp(place - Along(viewport) / 2, 0, Length);
        if (glide) goal = offset;
        else Offset = offset;
    }

    /// <summary>Something before what is seen has grown by so much: what is seen stays where it is, also under a finger.</summary>
    protected void Follow(float growth)
    {
        Offset += growth;
        (last, pull, goal) = (last + growth, pull + growth, goal + growth);
    }

    bool IDraggable.WantsDrag(Touch touch)
    {
        var way = touch.Position - touch.Start;
        return Length > 0 && MathF.Abs(way.X) > MathF.Abs(way.Y) == Horizontal;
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
        pull += Horizontal ? -touch.Delta.X : touch.Delta.Y;
        float length = Length, nearest = Math.Clamp(pull, 0, length), beyond = pull - nearest;
        // The further it is pulled, the less it follows.
        Offset = Elastic ? nearest + Give * beyond / (Give + MathF.Abs(beyond)) : nearest;
    }

    void IDraggable.DragEnd(Touch touch) => isDragged = false;

    bool IScrollable.Scroll(float notches)
    {
        if (!IsInteractable || (notches > 0 ? Offset <= 0 : Offset >= Length)) return false;
        goal = null;
        speed -= notches * WheelPush;
        return true;
    }

    protected override void OnEnable() => App.Touches.Began += Hold;

    protected override void OnDisable()
    {
        App.Touches.Began -= Hold;
        isDragged = false;
        Stop();
    }

    protected override void OnLateUpdate()
    {
        float delta = App.Clock.RealDelta;
        if (isDragged) speed += ((Offset - last) / delta - speed) * .4f;
        else if (speed != 0 || goal != null || Offset < 0 || Offset > Length) Glide(delta);
        // A tap on flying content is meant to stop it, not for the row that happens to be there.
        viewport.Interactable = isDragged || MathF.Abs(speed) < TooFastToTap;

        if (Offset == last) return;
        last = Offset;
        Scrolled.Raise();
    }

    void Glide(float delta)
    {
        float length = Length, nearest = Math.Clamp(goal ?? Offset, 0, length);
        if (goal != null || nearest != Offset && Elastic)
        {
            var spring = new Spring(Offset) { Velocity = speed };
            if (!spring.Step(nearest, .45f, 0, delta)) goal = null;
            (Offset, speed) = (spring.Value, spring.Velocity);
            return;
        }
        Offset = Elastic ? Offset + speed * delta : Math.Clamp(Offset + speed * delta, 0, length);
        speed *= MathF.Pow(SpeedKept, delta);
        if (MathF.Abs(speed) < Slowest) speed = 0;
    }

    void Hold(Touch touch)
    {
        if (viewport.Contains(touch.Position)) Stop();
    }

    void Stop()
    {
        speed = 0;
        goal = null;
    }

    float Along(SceneObject side) => Horizontal ? side.Size.X : side.Size.Y;
}
