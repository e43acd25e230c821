using Hopreel.Game.Analytics.Reminders;
using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Ui.Tooltips;
using Hopreel.Phone;

namespace Hopreel.Game.Analytics;

/// <summary>What is known of how the game is played, switches that are turned from afar, and reminders.</summary>
public sealed class AnalyticsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIPushEnablePopup>("PushEnablePopup")];

    public override SavePart[] Save => [SavePart.Of<AdjustData>("adjustData")];

    public override Action[] Managers => [AnalyticsController.Wake, CloudServicesController.Wake, NotificationsController.Wake];

    // When he knows that a box comes every day.
    public override TooltipData[] Tooltips =>
        [new WindowTooltip("PushEnablePopup", _ => Device.Notifications != null && !GameController.HasPush && DailyBonusController.Instance!.HasBegun)];
}
