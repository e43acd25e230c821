namespace Hopreel.Game.Ui.Kit.Panels;

/// <summary>A bubble that points at something and tells about it. The next touch, wherever it goes, closes it, and so does a window that opens over it.</summary>
public sealed class BubbleTip : Row
{
    const float EdgeMargin = 20, Growing = .3f, Fading = .2f;

    /// <summary>How far its tail reaches into its rectangle, whose edges are shadow, from above and from below.</summary>
    const float TailInTop = 14, TailInFoot = 26;

    readonly Image tail = new("kit/tooltip-tail") { Components = [new LayoutElement { Ignore = true }] };

    readonly int windowsBelow = UIMainController.Instance.WindowCountInQueue();

    bool isClosing;

    public BubbleTip(SceneObject target, SceneObject content)
    {
        (Target, Touchable) = (target, true);
        Picture = App.Art.Get("kit/tooltip");
        Padding = new(50, 36, 50, 54);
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

    void Point()
    {
        // It hangs below what is high up, and stands on what is further down.
        bool below = Target.WorldPosition.Y > 0;
        // An icon's word stays in sight.
        var end = below && Target is RoundIcon { Tag.Active: true } icon ? icon.Tag : Target;
        var bounds = end.Bounds;
        var tip = end.ToCanvas(new(bounds.MidX, below ? -bounds.Bottom : -bounds.Top));
        float room = Math.Max(0, (App.Screen.VisibleSize.X - Width) / 2 - EdgeMargin), aside = tip.X - Math.Clamp(tip.X, -room, room);
        float tailOut = tail.Height - (below ? TailInTop : TailInFoot);

        tail.Anchor = below ? Anchor.Top : Anchor.Bottom;
        (tail.X, tail.Y, tail.ScaleY) = (aside, (below ? 1 : -1) * (tailOut - tail.Height / 2), below ? -1 : 1);
        // It grows out of what it points at.
        Pivot = new(.5f + aside / Width, below ? 1 + tailOut / Height : -tailOut / Height);
        WorldPosition = tip / UnitsPerWorldUnit;
    }
}
