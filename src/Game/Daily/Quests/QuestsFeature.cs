using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>Each day another quest, in steps, for what the machine brings.</summary>
public sealed class QuestsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIDailyQuestPopup>("DailyQuestPopup")];

    public override SavePart[] Save => [SavePart.Of<DailyQuestData>("dailyQuestData")];

    public override Action[] Managers => [DailyQuestController.Wake];

    public override TooltipData[] Tooltips =>
    [
        // Before the player sees it fill for the first time.
        new BubbleTooltip("Tooltip.Quests", "Quest", _ => DailyQuestController.Instance is { IsOpen: true, CurrentStep: 0, Shown: 0 })
        {
            Importance = Importance.High, Seconds = 6,
        },
    ];

    public override GoalSign[] Signs => [new UIDailyQuestSliderPanel()];
}
