using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// A letter opens by itself when the player looks at the map and nothing else speaks to him: one on each visit, after all that is told only
/// once. The postman brings it from the letterbox; whoever has begun something by then finds it there.
/// </summary>
sealed class LetterTooltip : TooltipData
{
    public LetterTooltip() : base("Letter", _ => MailManager.Instance!.mails.Count > 0) => (Importance, Times, DaysApart) = (Importance.Low, int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayTell;

    protected override void OnShow()
    {
        AudioManager.PlayUISound("chirp");
        App.Root.GetBelow<UIMailNotificationElement>()!.Deliver(() =>
        {
            if (UIGameWindow.IsQuiet) StorageController.Instance!.SaveUnplayed(MailManager.Instance!.OpenNext);
        });
    }
}
