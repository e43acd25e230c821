namespace Hopreel.Common.Ui.Hud;

/// <summary>A tab at the bottom of the map. Each feature adds the tab for its own window, and the HUD adds that of the map.</summary>
public sealed class MapTab : Button
{
    /// <summary>How fast a tab moves to its new position and size: the share of the remaining distance that it covers in each frame.</summary>
    const float MovePerFrame = .28f;

    const float Side = 156,
        ActiveSide = 202,
        LowY = UIBottomSlideMenu.BarHeight / 2,
        Raise = 70,
        LockSide = 62;

    /// <summary>Height of the empty edge above the icon of the selected tab. It ignores touches, because the dots of the notice board are behind it.</summary>
    const float EmptyEdge = 24;

    readonly Badge badge = new()
    {
        Anchor = Anchor.TopRight,
        X = -18,
        Y = -22,
    };
    readonly KitIcon padlock = new("icons/lock", LockSide)
    {
        Anchor = Anchor.BottomRight,
        X = -34,
        Y = 36,
    };

    public MapTab(BottomMenu tab, string icon)
    {
        (Tab, Icon) = (tab, icon);
        (Name, Anchor, Y, Size) = ($"Tab.{tab}", Anchor.Bottom, LowY, new(Side));
        Add(new Image(icon) { Anchor = Anchor.Fill }, padlock, badge);
    }

    public BottomMenu Tab { get; }

    public string Icon { get; }

    /// <summary>Returns the window that this tab opens. Null if there is none yet.</summary>
    public Func<UIBaseWindow>? Window { get; init; }

    /// <summary>What a tap does when the tab is already selected.</summary>
    public Action? WhenTappedAgain { get; init; }

    /// <inheritdoc cref="MapIcon.OpensAbove"/>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <inheritdoc cref="MapIcon.PresentCount"/>
    public Func<int> PresentCount { get; init; } = () => 0;

    /// <inheritdoc cref="MapIcon.NewsCount"/>
    public Func<int> NewsCount { get; init; } = () => 0;

    /// <inheritdoc cref="FeatureEntrance.OpensWhenLocked"/>
    public bool OpensWhenLocked { get; init; }

    public bool IsSelected { get; set; }

    public string TextKey => $"HUD.{Name}";

    public FeatureEntrance Entrance =>
        field ??= new(Icon, TextKey, Window == null ? null : () => UIGameWindow.Instance!.SelectTab(this), OpensAbove)
        {
            PresentCount = PresentCount,
            NewsCount = NewsCount,
            OpensWhenLocked = OpensWhenLocked,
        };

    public void Enter()
    {
        if (!IsSelected || WhenTappedAgain == null)
        {
            Entrance.Enter();
            return;
        }
        badge.MarkAsSeen();
        WhenTappedAgain();
    }

    public override bool Contains(Vector2 canvasPoint) => base.Contains(canvasPoint) && (!IsSelected || base.Contains(canvasPoint + new Vector2(0, EmptyEdge)));

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // The badge of the selected tab is never red, because the player already sees the tab's window. The map's tab is an exception: the things that its
        // badge counts are in a list that opens only at another tap.
        if (IsSelected && WhenTappedAgain == null)
            badge.MarkAsSeen();
        var (presents, news) = Entrance.BadgeCounts;
        badge.ShowCount(presents, news);
        padlock.Active = !Entrance.IsOpen;
        MoveTowards(IsSelected ? ActiveSide : Side, LowY + (IsSelected ? Raise : 0));
    }

    void MoveTowards(float side, float y)
    {
        if (Width == side && Y == y)
            return;
        float newSide = Width + (side - Width) * MovePerFrame;
        bool hasArrived = MathF.Abs(side - newSide) < .2f;
        Size = new(hasArrived ? side : newSide);
        Y = hasArrived ? y : Y + (y - Y) * MovePerFrame;
    }
}
