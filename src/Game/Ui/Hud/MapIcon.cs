namespace Hopreel.Game.Ui.Hud;

/// <summary>A feature's icon on the map. It opens the feature's window, and says "soon" as long as there is none.</summary>
public class MapIcon : RoundIcon
{
    /// <param name="window">Name of the window that it opens.</param>
    /// <param name="count">What its badge counts.</param>
    public MapIcon(string icon, string textKey, string window, UINotificationNames? count = null) : base(icon, textKey)
    {
        if (count is { } name) AddComponent(new UINotification(name));
        Clicked += () => Open(window);
    }

    /// <summary>The right side is for what the player wants often.</summary>
    public bool OnLeft { get; init; }

    /// <summary>A time that runs out, shown in place of its word; null while none does.</summary>
    public Func<int?> SecondsLeft
    {
        init => Tag.Words.AddComponent(new Countdown(value));
    }

    static void Open(string window)
    {
        if (App.Templates.Has(window)) UIMainController.Instance.LoadWindow(window)?.OpenWindow();
        else UIInformationWindowPopup.TellComingSoon();
    }
}
