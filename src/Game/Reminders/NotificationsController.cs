using Hopreel.Phone;

namespace Hopreel.Game.Reminders;

/// <summary>
/// Shows system notifications that call the player back while the game is minimised. The list of notifications is made when the player leaves.
/// Whether the player allows notifications is checked when one is due.
/// </summary>
public sealed class NotificationsController : SceneSingleton<NotificationsController>
{
    /// <summary>Notifications that are later than this are dropped, for example if the computer was asleep when they were due.</summary>
    static readonly TimeSpan maxDelay = TimeSpan.FromMinutes(10);

    readonly List<LocalNotification> pending = [];
    LocalNotification? lastShown;

    protected override void OnStart()
    {
        App.VisibilityChanged += isVisible =>
        {
            pending.Clear();
            if (isVisible)
                OpenNotifiedWindow();
            else
                pending.AddRange(MapParts.All.Reminders);
        };
        App.Idling += ShowDueNotifications;
    }

    void OpenNotifiedWindow()
    {
        if (lastShown == null)
            return;
        Device.Notifications?.Clear();
        if (lastShown.Window != "")
            UIMainController.Instance.LoadWindow(lastShown.Window)?.OpenWindowInQueue();
        lastShown = null;
    }

    void ShowDueNotifications()
    {
        var now = App.Clock.LocalTime;
        foreach (var due in pending.FindAll(notification => notification.Time <= now))
        {
            pending.Remove(due);
            if (now - due.Time > maxDelay || !GameController.PushEnabled)
                continue;
            string picture = Path.Combine(App.Current.Settings.ContentFolder, "art", "icons", due.Icon + ".svg");
            Device.Notifications?.Show(Language.Get($"{due.Name}.Title"), Language.Get($"{due.Name}.Text"), picture);
            lastShown = due;
        }
    }
}
