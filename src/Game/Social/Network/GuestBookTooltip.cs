using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// Reminds of the guest book who has not signed it. The settings say from which level on, how many levels lie between, and how often. It waits
/// while the game server is away, which keeps the game that a name leads to.
/// </summary>
public sealed class GuestBookTooltip : TooltipData
{
    public GuestBookTooltip() : base("FacebookSignIn", IsDue) => (Times, DaysApart) = (int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayTell && GameServer.Instance!.IsOnline;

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
        int next = shown == 0 ? settings.facebook_reminder_min_level : Progress.LastLevelWithFacebookReminder + Math.Max(1, settings.levels_between_facebook_reminder);
        bool isEnough = settings.max_display_attempts_facebook_reminder is > 0 and var most && shown >= most;
        return GameServer.Guest == null && !isEnough && game.Level >= next;
    }
}
