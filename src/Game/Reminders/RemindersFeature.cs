using Hopreel.Common.Ui.Tooltips;
using Hopreel.Phone;

namespace Hopreel.Game.Reminders;

/// <summary>What calls the player back while he is away, if he wants to be called.</summary>
public sealed class RemindersFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIPushEnablePopup>("PushEnablePopup")];

    public override Action[] Managers => [NotificationsController.Wake];

    // When he knows that a box comes every day.
    public override TooltipData[] Tooltips =>
        [new WindowTooltip("PushEnablePopup", game => Device.Notifications != null && !GameController.HasPush && game.AwaitsBox())];
}
