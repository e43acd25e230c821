namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A bubble that points at something and tells about it. The next touch, wherever it goes, closes it, and so does a window that opens over it.</summary>
public sealed class BubbleTip : Row
{
    const float EdgeMargin = 20, Growing = .3f, Fading = .2f;

    /// <summary>What the map's icons take on either side of the upper half, and the least from the tail to the end of its edge.</summary>
    const float IconsMargin = 180, TailToEnd = 82;

    /// <summary>How far its tail reaches into its rectangle, whose edges are shadow, from above and from below.</summary>
    const float TailInTop = 14, TailInFoot = 26;

    /// <summary>How far its frame is from the edges of its rectangle, and how far a corner's tail reaches out of that.</summary>
    const float FrameSide = 14, FrameTop = 8, FrameFoot = 20, CornerReach = 27, CornerMiddle = 6;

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

    /// <summary>Until it goes by itself.</summary>
    public float SecondsLeft { get; set; } = float.PositiveInfinity;

    public void Close()
    {
        if (isClosing) return;
        isClosing = true;
        this.KillTweens();
        this.FadeTo(0, Fading).OnComplete(Destroy);
    }

    protected override void OnCreate()
    {
        Arrange();
        Point();
        this.ScaleFrom(0, Growing).Ease(Ease.OutBack);
        AudioManager.PlayUISound("bubble");
        App.Touches.Began += OnTouch;
    }

    // What it belongs to may move, or go.
    protected override void OnLateUpdate()
    {
        SecondsLeft -= App.Clock.Delta;
        if (SecondsLeft > 0 && Target.IsActive && UIMainController.Instance.WindowCountInQueue() <= windowsBelow) Point();
        else Close();
    }

    protected override void OnDestroy() => App.Touches.Began -= OnTouch;

    void OnTouch(Touch touch) => Close();

    // It hangs below what is high up, and stands on what is further down.
    void Point()
    {
        bool below = Target.WorldPosition.Y > 0;
        if (Target is RoundIcon icon) PointAside(below && icon.Tag.Active ? icon.Tag : icon, below);
        else PointAt(below);
    }

    void PointAt(bool below)
    {
        var bounds = Target.Bounds;
        var tip = Target.ToCanvas(new(bounds.MidX, below ? -bounds.Bottom : -bounds.Top));
        float room = Math.Max(0, (App.Screen.VisibleSize.X - Width) / 2 - (below ? IconsMargin : EdgeMargin)), reach = Math.Max(0, Width / 2 - TailToEnd);
        // At the foot of the fair it keeps away from the middle, where one reads and plays.
        float middle = !below && windowsBelow == 1 ? MathF.Sign(tip.X) * room : Math.Clamp(tip.X, -room, room);
        float aside = Math.Clamp(tip.X - middle, -reach, reach);
        float tailOut = tail.Height - (below ? TailInTop : TailInFoot);

        tail.Anchor = below ? Anchor.Top : Anchor.Bottom;
        (tail.X, tail.Y, tail.ScaleY) = (aside, (below ? 1 : -1) * (tailOut - tail.Height / 2), below ? -1 : 1);
        // It grows out of what it points at.
        Pivot = new(.5f + aside / Width, below ? 1 + tailOut / Height : -tailOut / Height);
        WorldPosition = tip / UnitsPerWorldUnit;
    }

    // From a corner, so that it lies towards the middle and leaves the icons next to this one in sight.
    void PointAside(SceneObject end, bool below)
    {
        bool isLeft = end.WorldPosition.X < 0;
        var bounds = end.Bounds;
        float frame = below ? FrameTop : FrameFoot, outX = (CornerReach - FrameSide) / Width, outY = (CornerReach - frame) / Height;

        tail.Anchor = Anchor.At(isLeft ? 0 : 1, below ? 1 : 0);
        (tail.ScaleX, tail.ScaleY) = (isLeft ? 1 : -1, below ? 1 : -1);
        (tail.X, tail.Y) = (tail.ScaleX * (FrameSide + CornerMiddle), -tail.ScaleY * (frame + CornerMiddle));
        Pivot = new(isLeft ? -outX : 1 + outX, below ? 1 + outY : -outY);
        WorldPosition = end.ToCanvas(new(isLeft ? bounds.Right : bounds.Left, below ? -bounds.Bottom : -bounds.Top)) / UnitsPerWorldUnit;
    }
}
