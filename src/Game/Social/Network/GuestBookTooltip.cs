using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// Reminds players to sign the guest book (the game's own accounts) if they have not done so. The settings say at which level the reminders begin, how many
/// levels are between two of them, and how many there are. No reminder appears while the game server cannot be reached, because signing in may switch the
/// player to another of their games, which is stored on that server.
/// </summary>
public sealed class GuestBookTooltip : TooltipData
{
    public GuestBookTooltip()
        : base("FacebookSignIn", IsDue) => (MaxTimes, MinDaysBetween) = (int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayInterrupt && GameServer.Instance.IsOnline;

    static ProgressData Progress => StorageController.Progress;

    protected override void OnShow()
    {
        Progress.LastLevelWithFacebookReminder = GameController.Instance.Level;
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
