using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>Quests: the player collects symbols at the slot machine, and gets a gift for each step.</summary>
public sealed class QuestsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIDailyQuestPopup>("DailyQuestPopup")];

    public override SavePart[] SaveParts => [SavePart.Of<DailyQuestData>("dailyQuestData")];

    public override Action[] Managers => [DailyQuestController.EnsureCreated];

    public override TooltipData[] Tooltips =>
        [
            // Explains quests before the player first sees a quest fill.
            new BubbleTooltip("Tooltip.Quests", "Quest", _ => DailyQuestController.Instance is { IsOpen: true, CurrentStep: 0, ShownCount: 0 })
            {
                Importance = Importance.High,
                Seconds = 6,
            },
        ];

    public override GoalSign[] Signs => [new UIDailyQuestSliderPanel()];

    public override IEnumerable<LocalNotification> Reminders
    {
        get
        {
            var quest = DailyQuestController.Instance;
            // On their first day, new players get other reminders (RemindersFeature).
            if (!quest.IsOpen || StorageController.Part<IAPData>().IAPHistory.GetDaysFromFirstLaunch() == 0)
                yield break;
            DateTime now = App.Clock.LocalTime,
                next = now.Date.Add(new(10, 20, 0));
            if (now >= next)
                next = next.AddDays(1);
            if (!quest.IsComplete || quest.SecondsLeft <= (next - now).TotalSeconds)
                yield return new("DailyQuestNotification", next, "daily-quest", "DailyQuestPopup");
        }
    }
}
