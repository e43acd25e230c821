namespace Hopreel.Common.Ui.Hud;

/// <summary>A tab at the bottom of the map. Each feature adds the tab for its own window, and the HUD adds that of the map.</summary>
public sealed class MapTab : Button
{
    /// <summary>The share of the remaining distance to its new place and size that it moves in each frame.</summary>
    const float Following = .28f;

    const float Side = 156, ActiveSide = 202, LowY = UIBottomSlideMenu.BarHeight / 2, Raise = 70, LockSide = 62;

    readonly Badge badge = new() { Anchor = Anchor.TopRight, X = -18, Y = -22 };
    readonly KitIcon padlock = new("icons/lock", LockSide) { Anchor = Anchor.BottomRight, X = -34, Y = 36 };

    public MapTab(BottomMenu place, string icon)
    {
        (Tab, Icon) = (place, icon);
        (Name, Anchor, Y, Size) = ($"Tab.{place}", Anchor.Bottom, LowY, new(Side));
        Add(new Image(icon) { Anchor = Anchor.Fill }, padlock, badge);
    }

    public BottomMenu Tab { get; }

    public string Icon { get; }

    /// <summary>Returns the window that it opens. Null if there is none yet.</summary>
    public Func<UIBaseWindow>? Window { get; init; }

    /// <summary>What a tap does when the tab is already selected.</summary>
    public Action? Again { get; init; }

    /// <inheritdoc cref="MapIcon.OpensAbove"/>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <inheritdoc cref="MapIcon.Waits"/>
    public Func<int> Waits { get; init; } = () => 0;

    /// <inheritdoc cref="MapIcon.Holds"/>
    public Func<int> Holds { get; init; } = () => 0;

    /// <inheritdoc cref="Door.TellsWhenShut"/>
    public bool TellsWhenShut { get; init; }

    public bool IsInFront { get; set; }

    public string TextKey => $"HUD.{Name}";

    public Door Door => field ??= new(Icon, TextKey, Window == null ? null : () => UIGameWindow.Instance!.Show(this), OpensAbove)
    {
        Waits = Waits, Holds = Holds, TellsWhenShut = TellsWhenShut,
    };

    public void Enter()
    {
        if (!IsInFront || Again == null)
        {
            Door.Enter();
            return;
        }
        badge.Look();
        Again();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // The player sees the window of the selected tab, so its badge need not be red. The map's tab is different: what it counts is in a list that
        // opens at another tap.
        if (IsInFront && Again == null) badge.Look();
        var (presents, others) = Door.Waiting;
        badge.ShowCount(presents, others);
        padlock.Active = !Door.IsOpen;
        Follow(IsInFront ? ActiveSide : Side, LowY + (IsInFront ? Raise : 0));
    }

    void Follow(float side, float y)
    {
        if (Width == side && Y == y) return;
        float newSide = Width + (side - Width) * Following;
        bool hasArrived = MathF.Abs(side - newSide) < .2f;
        Size = new(hasArrived ? side : newSide);
        Y = hasArrived ? y : Y + (y - Y) * Following;
    }
}
