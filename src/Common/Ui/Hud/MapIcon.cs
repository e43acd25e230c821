using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>Decides which icons get the few places on the map, and which tooltip is shown first.</summary>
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

    /// <summary>Key of the feature's full name, for messages about it. By default the icon's own text.</summary>
    public string? FullNameKey { private get; init; }

    /// <summary>Returns the player level above which the feature is open.</summary>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <summary>How many presents the player can collect in this feature with a tap. New presents make the badge red.</summary>
    public Func<int> PresentCount { get; init; } = () => 0;

    /// <summary>How many other things this feature has for the player, such as news or offers. The badge counts them, but they do not make it red.</summary>
    public Func<int> NewsCount { get; init; } = () => 0;

    /// <summary>Whether this icon exists for the player at the moment. For example, some icons are there only while a tournament runs.</summary>
    public Func<bool> ShouldShow { get; init; } = () => true;

    public Importance Importance { get; init; } = Importance.Normal;

    /// <summary>Whether this icon belongs on the left side of the map, if there is room. The right side is for icons that the player needs often.</summary>
    public bool PrefersLeft { get; init; }

    /// <summary>
    /// Whether this icon is shown only now and then. Such icons stand below all others, so that the others do not move when one appears or disappears.
    /// </summary>
    public bool IsSeldomShown { get; init; }

    /// <summary>Returns the seconds left, which the icon shows as a countdown in place of its text. Null while there is no time limit.</summary>
    public Func<int?> SecondsLeft
    {
        init => Tag.Words.AddComponent(new Countdown(value));
    }

    public FeatureEntrance Entrance =>
        field ??= new(Icon, FullNameKey ?? Name, OpenWindow, OpensAbove)
        {
            PresentCount = PresentCount,
            NewsCount = NewsCount,
            ShouldShow = ShouldShow,
        };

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
