namespace Hopreel.Game.Ui.Hud;

/// <summary>A feature's icon on the map. It opens the feature's window, and says "soon" as long as there is none.</summary>
public class MapIcon : RoundIcon
{
    const float LockSide = 64;

    readonly Plate locked = new() { Anchor = Anchor.Bottom, Y = -10, Touchable = true, Active = false };

    /// <param name="count">What its badge counts.</param>
    public MapIcon(string icon, string textKey, UINotificationNames? count = null) : base(icon, textKey)
    {
        Icon = icon;
        if (count is { } name) AddComponent(new UINotification(name));
        locked.Add(new KitIcon("icons/lock", LockSide) { Y = LockSide });
        Add(locked);
        Clicked += Open;
    }

    /// <summary>Opens the feature's window; null as long as there is none.</summary>
    public Action? Opens { get; init; }

    public string Icon { get; }

    /// <summary>The feature opens when the player's level is above this.</summary>
    public Func<GameSettings, int> OpensAbove { get; init; } = _ => 0;

    /// <summary>The right side is for what the player wants often.</summary>
    public bool OnLeft { get; init; }

    /// <summary>A time that runs out, shown in place of its word; null while none does.</summary>
    public Func<int?> SecondsLeft
    {
        init => Tag.Words.AddComponent(new Countdown(value));
    }

    int LevelToOpen => OpensAbove(GameController.Instance!.GameSettings) + 1;

    /// <summary>Whether the feature is there and opens with just this level.</summary>
    public bool OpensWith(int level) => Opens != null && LevelToOpen == level;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        bool isLocked = Opens == null || !GameController.Instance!.IsAbove(OpensAbove);
        if (locked.Active == isLocked) return;
        (locked.Active, Tag.Active) = (isLocked, !isLocked);
        locked.Words.Say(() => Opens == null ? Language.Get("HUD.Soon") : Language.Get("HUD.Level", LevelToOpen));
    }

    void Open()
    {
        if (Opens == null) UIInformationWindowPopup.TellComingSoon();
        else if (locked.Active) UIInformationWindowPopup.Tell("HUD.OpensAt", LevelToOpen);
        else Opens();
    }
}
