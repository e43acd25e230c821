using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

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

    public override IEnumerable<LocalNotification> Reminders
    {
        get
        {
            var quest = DailyQuestController.Instance!;
            // On his first day a newcomer is called for other things.
            if (!quest.IsOpen || StorageController.Part<IAPData>().IAPHistory.GetDaysFromFirstLaunch() == 0) yield break;
            DateTime now = App.Clock.Local, next = now.Date.Add(new(10, 20, 0));
            if (now >= next) next = next.AddDays(1);
            if (!quest.IsComplete || quest.SecondsLeft <= (next - now).TotalSeconds) yield return new("DailyQuestNotification", next, "daily-quest", "DailyQuestPopup");
        }
    }
}
