using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>Which icons get the few places on the map first, and which tooltip is shown first.</summary>
public enum Importance
{
    Low,
    Normal,
    High,
}

/// <summary>A feature's icon on the map, which opens its window.</summary>
public class MapIcon : RoundIcon
{
    const float LockSide = 64;

    readonly Plate locked = new()
    {
        Anchor = Anchor.Bottom,
        Y = -10,
        Touchable = true,
        Active = false,
    };

    public MapIcon(string icon, string textKey)
        : base(icon, textKey)
    {
        Icon = icon;
        locked.Add(new KitIcon("icons/lock", LockSide) { Y = LockSide });
        Add(locked);
        Clicked += Enter;
    }

    /// <summary>Opens the feature's window. Null if there is none yet.</summary>
    public Action? OpenWindow { get; init; }

    public string Icon { get; }

    /// <summary>The feature opens when the player's level is above this.</summary>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <summary>How many presents the player can collect there with a tap. The badge is red for new ones.</summary>
    public Func<int> PresentCount { get; init; } = () => 0;

    /// <summary>How many other things there are, such as news or offers. The badge counts them too, but is not red for them.</summary>
    public Func<int> NewsCount { get; init; } = () => 0;

    /// <summary>Whether the icon is on the map at all, for example only while a tournament runs.</summary>
    public Func<bool> ShouldShow { get; init; } = () => true;

    public Importance Importance { get; init; } = Importance.Normal;

    /// <summary>Whether it prefers the left side. The right side is for what the player needs often.</summary>
    public bool PrefersLeft { get; init; }

    /// <summary>Whether it is seldom there. It then stands below all others, so that none of them moves when it comes and goes.</summary>
    public bool IsSeldomShown { get; init; }

    /// <summary>Seconds left, as a countdown in place of the icon's text. Null while there is no time limit.</summary>
    public Func<int?> SecondsLeft
    {
        init => Tag.Words.AddComponent(new Countdown(value));
    }

    public FeatureEntrance Entrance => field ??= new(Icon, Name, OpenWindow, OpensAbove) { PresentCount = PresentCount, NewsCount = NewsCount };

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var (presents, news) = Entrance.BadgeCounts;
        Badge.ShowCount(presents, news);
        if (locked.Active != Entrance.IsOpen)
            return;
        (locked.Active, Tag.Active) = (!Entrance.IsOpen, Entrance.IsOpen);
        locked.Words.SetText(() => Entrance.LockedText);
    }

    void Enter()
    {
        Badge.MarkAsSeen();
        GetInParents<UIMoreWindow>()?.CloseWindow();
        TooltipsController.MarkAsKnown(Name);
        Entrance.Enter();
    }
}
