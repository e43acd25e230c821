using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>The inbox: letters from people at the fair (the map), and gifts and lives from friends.</summary>
public sealed class MailFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIInboxPopup>("InboxPopup"), WindowTemplate.Of<UIMailPopup>("MailPopup")];

    public override SavePart[] SaveParts => [SavePart.Of<RequestData>("requestData"), SavePart.Of<MailData>("mailData")];

    public override Action[] Managers => [RequestsManager.EnsureCreated, MailManager.EnsureCreated, MessagesManager.EnsureCreated];

    public override TooltipData[] Tooltips =>
        [
            new LetterTooltip(),
            // Points to the inbox only if it contains more than letters, because letters open by themselves. New players should look at the slot machine
            // first.
            new BubbleTooltip("Tooltip.Inbox", "Inbox", game => game.GetSpinCount() > 0 && MessagesManager.Instance.Count > MailManager.Instance.mails.Count),
        ];

    public override SceneObject[] ForegroundObjects => [new UIMailNotificationElement()];

    public override string[] PreloadedArtFolders => ["mail"];

    public override void OnMapEntered()
    {
        MailManager.Instance.CheckUpdateAward();
        // After a switch to another save, the counter still has its badge.
        var hearts = UIGameWindow.Instance!.Hearts;
        if (hearts.GetInChildren<UIHeartsNotificationElement>(includeInactive: true) == null)
            hearts.Add(new UIHeartsNotificationElement());
    }
}
