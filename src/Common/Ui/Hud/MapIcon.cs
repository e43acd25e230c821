using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Hud;

/// <summary>Who gets a place on the map before others do.</summary>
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

    /// <summary>Opens the feature's window; null as long as there is none.</summary>
    public Action? Opens { get; init; }

    public string Icon { get; }

    /// <summary>The feature opens when the player's level is above this.</summary>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <summary>How many presents wait there, each the player's for a tap. Its badge burns for them.</summary>
    public Func<int> Waits { get; init; } = () => 0;

    /// <summary>How much else there is, such as news or offers. Its badge counts it, and stays calm.</summary>
    public Func<int> Holds { get; init; } = () => 0;

    /// <summary>It is there only while this holds, such as a tournament that runs.</summary>
    public Func<bool> When { get; init; } = () => true;

    public Importance Importance { get; init; } = Importance.Usual;

    /// <summary>The right side is for what the player wants often.</summary>
    public bool OnLeft { get; init; }

    /// <summary>It is seldom there, so it stands below all others and moves none of them.</summary>
    public bool IsRare { get; init; }

    /// <summary>A time that runs out, shown in place of its word; null while none does.</summary>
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
