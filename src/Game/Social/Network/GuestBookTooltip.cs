using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// Reminds players who have not signed the guest book to do so. The settings say at which level it begins, how many levels are between two
/// reminders, and how many there are. It waits while the game server cannot be reached, because the save that a name leads to is there.
/// </summary>
public sealed class GuestBookTooltip : TooltipData
{
    public GuestBookTooltip()
        : base("FacebookSignIn", IsDue) => (MaxTimes, MinDaysBetween) = (int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayInterrupt && GameServer.Instance!.IsOnline;

    static ProgressData Progress => StorageController.Progress;

    protected override void OnShow()
    {
        Progress.LastLevelWithFacebookReminder = GameController.Instance!.Level;
        Progress.FacebookReminderAttemtsCount++;
        UIMainController.Window<UIGuestBookPopup>().OpenWindowInQueue();
    }

    static bool IsDue(GameController game)
    {
        var (settings, shown) = (game.GameSettings, Progress.FacebookReminderAttemtsCount);
        int next =
            shown == 0 ? settings.facebook_reminder_min_level : Progress.LastLevelWithFacebookReminder + Math.Max(1, settings.levels_between_facebook_reminder);
        bool isEnough = settings.max_display_attempts_facebook_reminder is > 0 and var most && shown >= most;
        return GameServer.SignedInUser == null && !isEnough && game.Level >= next;
    }
}
