namespace Hopreel.Common.Ui.Hud;

/// <summary>A tab at the bottom of the map. It belongs to the feature that brings the window behind it; that of the map is the HUD's own.</summary>
public sealed class MapTab : Button
{
    /// <summary>How much of the way to its new place it goes in a frame.</summary>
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

    /// <summary>What it opens; null as long as there is nothing.</summary>
    public Func<UIBaseWindow>? Window { get; init; }

    /// <summary>What a tap does when it is in front already.</summary>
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
        // What is in front is being looked at. The map's own list opens with another tap.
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
        bool there = MathF.Abs(side - newSide) < .2f;
        Size = new(there ? side : newSide);
        Y = there ? y : Y + (y - Y) * Following;
    }
}
