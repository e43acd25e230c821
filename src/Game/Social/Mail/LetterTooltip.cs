using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// Opens one letter on each visit, without a tap, when the player looks at the map and nothing else is shown. More important tooltips come first. The postman
/// brings the letter from the letterbox. If the player starts something else before it arrives, the letter stays in the letterbox.
/// </summary>
sealed class LetterTooltip : TooltipData
{
    public LetterTooltip()
        : base("Letter", _ => MailManager.Instance.NextMail != null) => (Importance, MaxTimes, MinDaysBetween) = (Importance.Low, int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayInterrupt;

    protected override void OnShow()
    {
        AudioManager.PlayUISound("chirp");
        App.Root.GetInChildren<UIMailNotificationElement>()!
            .Deliver(() =>
            {
                if (UIGameWindow.IsQuiet)
                    StorageController.Instance.SaveAutomaticChange(MailManager.Instance.OpenNext);
            });
    }
}
