using Hopreel.Game.Social.Mail;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Social;

/// <summary>Other players: gifts and lives from them, letters, clans and ranks.</summary>
public sealed class SocialFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIFollowUsPopup>("FollowUSPopup")];

    public override SavePart[] Save => [SavePart.Of<RequestData>("requestData"), SavePart.Of<MailData>("mailData")];

    public override Action[] Managers => [RequestsManager.Wake];

    public override TooltipData[] Tooltips =>
        [new WindowTooltip("FollowUSPopup", game => game.GetSpinCount() >= 100 && !StorageController.Progress.EverFollowUs) { Times = 2 }];
}
