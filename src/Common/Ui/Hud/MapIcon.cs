using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>Which icons get the few places on the map first, and which tooltip is shown first.</summary>
public enum Importance { Low, Usual, High }

/// <summary>A feature's icon on the map, which opens its window.</summary>
public class MapIcon : RoundIcon
{
    const float LockSide = 64;

    readonly Plate locked = new() { Anchor = Anchor.Bottom, Y = -10, Touchable = true, Active = false };

    public MapIcon(string icon, string textKey) : base(icon, textKey)
    {
        Icon = icon;
        locked.Add(new KitIcon("icons/lock", LockSide) { Y = LockSide });
        Add(locked);
        Clicked += Enter;
    }

    /// <summary>Opens the feature's window. Null if there is none yet.</summary>
    public Action? Opens { get; init; }

    public string Icon { get; }

    /// <summary>The feature opens when the player's level is above this.</summary>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <summary>How many presents the player can collect there with a tap. The badge is red for new ones.</summary>
    public Func<int> Waits { get; init; } = () => 0;

    /// <summary>How many other things there are, such as news or offers. The badge counts them too, but is not red for them.</summary>
    public Func<int> Holds { get; init; } = () => 0;

    /// <summary>Whether the icon is on the map at all, for example only while a tournament runs.</summary>
    public Func<bool> When { get; init; } = () => true;

    public Importance Importance { get; init; } = Importance.Usual;

    /// <summary>Whether it prefers the left side. The right side is for what the player needs often.</summary>
    public bool OnLeft { get; init; }

    /// <summary>Whether it is seldom there. It then stands below all others, so that none of them moves when it comes and goes.</summary>
    public bool IsRare { get; init; }

    /// <summary>Seconds left, as a countdown in place of the icon's text. Null while there is no time limit.</summary>
    public Func<int?> SecondsLeft
    {
        init => Tag.Words.AddComponent(new Countdown(value));
    }

    public Door Door => field ??= new(Icon, Name, Opens, OpensAbove) { Waits = Waits, Holds = Holds };

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var (presents, others) = Door.Waiting;
        Badge.ShowCount(presents, others);
        if (locked.Active != Door.IsOpen) return;
        (locked.Active, Tag.Active) = (!Door.IsOpen, Door.IsOpen);
        locked.Words.Say(() => Door.ShutSign);
    }

    void Enter()
    {
        Badge.Look();
        GetAbove<UIMoreWindow>()?.CloseWindow();
        TooltipsController.LeaveOut(Name);
        Door.Enter();
    }
}
