namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A bubble that points at an object and explains it. The next touch anywhere closes it, and so does a window that opens.</summary>
public sealed class BubbleTip : Row
{
    const float EdgeMargin = 20,
        GrowSeconds = .3f,
        FadeSeconds = .2f;

    /// <summary>
    /// Width at the left and right edges of the screen that belongs to the map's icons. Bubbles in the upper half keep out of it, except those that point at
    /// an icon.
    /// </summary>
    const float IconsMargin = 180;

    /// <summary>Minimum distance from the middle of the tail to the bubble's left and right ends.</summary>
    const float TailToEnd = 82;

    /// <summary>How far the tail overlaps the bubble's rectangle at the top, because the outer part of the rectangle is only a shadow.</summary>
    const float TailInTop = 14;

    /// <summary>How far the tail overlaps the bubble's rectangle at the bottom, because the outer part of the rectangle is only a shadow.</summary>
    const float TailInFoot = 26;

    /// <summary>Distance between the bubble's visible frame and the left and right edges of its rectangle.</summary>
    const float FrameSide = 14;

    /// <summary>Distance between the bubble's visible frame and the upper edge of its rectangle.</summary>
    const float FrameTop = 8;

    /// <summary>Distance between the bubble's visible frame and the lower edge of its rectangle.</summary>
    const float FrameFoot = 20;

    /// <summary>How far a tail at a corner of the bubble reaches out of the visible frame.</summary>
    const float CornerReach = 27;

    /// <summary>How far the middle of a tail at a corner is inside the corner of the visible frame.</summary>
    const float CornerMiddle = 6;

    readonly Image tail;

    readonly int windowsBelow = UIMainController.Instance.WindowCountInQueue();

    bool isClosing;

    public BubbleTip(SceneObject target, SceneObject content)
    {
        (Target, Touchable) = (target, true);
        Picture = App.Art.Get("kit/tooltip");
        Padding = new(50, 36, 50, 54);
        tail = new(target is RoundIcon ? "kit/tooltip-corner" : "kit/tooltip-tail") { Components = [new LayoutElement { Ignore = true }] };
        Add(content, tail);
    }

    public SceneObject Target { get; }

    /// <summary>Seconds until the bubble closes by itself.</summary>
    public float SecondsLeft { get; set; } = float.PositiveInfinity;

    public void Close()
    {
        if (isClosing)
            return;
        isClosing = true;
        this.KillTweens();
        this.FadeTo(0, FadeSeconds);
    }

    protected override void OnCreate()
    {
        Arrange();
        Point();
        this.ScaleFrom(0, GrowSeconds).Ease(Ease.OutBack);
        AudioManager.PlayUISound("bubble");
        App.Touches.Began += OnTouch;
    }

    // Follows the target, which may move. Closes the bubble if its time is over, the target disappears or a window opens.
    protected override void OnLateUpdate()
    {
        SecondsLeft -= App.Clock.Delta;
        // A closed bubble is kept until the touch ends, because a slow tap on its target would otherwise open it again.
        if (isClosing && Opacity <= 0 && !App.Touches.IsAnyDown)
            Destroy();
        else if (SecondsLeft > 0 && Target.IsActiveInTree && UIMainController.Instance.WindowCountInQueue() <= windowsBelow)
            Point();
        else
            Close();
    }

    protected override void OnDestroy() => App.Touches.Began -= OnTouch;

    void OnTouch(Touch touch) => Close();

    // The bubble is below a target in the upper half of the screen, and above one in the lower half.
    void Point()
    {
        bool below = Target.WorldPosition.Y > 0;
        if (Target is RoundIcon icon)
            PointAside(below && icon.Tag.Active ? icon.Tag : icon, below);
        else
            PointAt(below);
    }

    void PointAt(bool below)
    {
        var bounds = Target.Bounds;
        var tip = Target.ToCanvas(new(bounds.MidX, below ? -bounds.Bottom : -bounds.Top));
        float room = Math.Max(0, (App.Screen.VisibleSize.X - Width) / 2 - (below ? IconsMargin : EdgeMargin)),
            reach = Math.Max(0, Width / 2 - TailToEnd);
        // In the lower half of the map the bubble keeps away from the middle, where the notice board and the booth are.
        float middle = !below && windowsBelow == 1 ? MathF.Sign(tip.X) * room : Math.Clamp(tip.X, -room, room);
        float aside = Math.Clamp(tip.X - middle, -reach, reach);
        float tailOut = tail.Height - (below ? TailInTop : TailInFoot);

        tail.Anchor = below ? Anchor.Top : Anchor.Bottom;
        (tail.X, tail.Y, tail.ScaleY) = (aside, (below ? 1 : -1) * (tailOut - tail.Height / 2), below ? -1 : 1);
        // The pivot is at the tip of the tail, so that the bubble grows out of its target.
        Pivot = new(.5f + aside / Width, below ? 1 + tailOut / Height : -tailOut / Height);
        WorldPosition = tip / UnitsPerWorldUnit;
    }

    // Points at the target with a tail at a corner of the bubble, so that the bubble lies towards the middle of the screen and hides no neighbouring icons.
    void PointAside(SceneObject end, bool below)
    {
        bool isLeft = end.WorldPosition.X < 0;
        var bounds = end.Bounds;
        float frame = below ? FrameTop : FrameFoot,
            outX = (CornerReach - FrameSide) / Width,
            outY = (CornerReach - frame) / Height;

        tail.Anchor = Anchor.At(isLeft ? 0 : 1, below ? 1 : 0);
        (tail.ScaleX, tail.ScaleY) = (isLeft ? 1 : -1, below ? 1 : -1);
        (tail.X, tail.Y) = (tail.ScaleX * (FrameSide + CornerMiddle), -tail.ScaleY * (frame + CornerMiddle));
        Pivot = new(isLeft ? -outX : 1 + outX, below ? 1 + outY : -outY);
        WorldPosition = end.ToCanvas(new(isLeft ? bounds.Right : bounds.Left, below ? -bounds.Bottom : -bounds.Top)) / UnitsPerWorldUnit;
    }
}
