/*
 * Draws the quest's state as it is when the row is created and does not follow later changes;
 * UIDailyQuestPopup.ShowQuest replaces the rows instead.
 */
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Quests;

/// <summary>A row for a step of the quest, which is done, current or still locked.</summary>
sealed class QuestStepRow : KitRow
{
    const float RowHeight = 150,
        RewardSide = 116,
        MarkSide = 76,
        BarWidth = 330,
        LockedOpacity = .6f;

    public QuestStepRow(DailyQuestController quest, int number)
        : base(PopupPanel.ContentWidth, RowHeight)
    {
        var step = quest.Preset.steps[number];
        // With CurrentStep 1, row 0 is done, row 1 is current and row 2 is locked. A complete
        // quest makes all rows done.
        bool isDone = quest.IsComplete || number < quest.CurrentStep,
            isCurrent = !isDone && number == quest.CurrentStep;
        IsHighlighted = isCurrent;
        var bar = new KitBar(BarWidth, isDone ? BarColour.Green : BarColour.Gold);
        // ShownCount belongs to the current step and returns to 0 when a step is filled, so done
        // steps use their goal for a full bar.
        bar.SetData(
            step.goal,
            isDone ? step.goal
                : isCurrent ? quest.ShownCount
                : 0
        );
        Children =
        [
            new Label($"{number + 1}", Styles.Gold) { Width = 60 },
            bar,
            new Spacer(),
            new PackIcon(step.reward, RewardSide) { Opacity = isDone ? LockedOpacity : 1 },
            new KitIcon(
                isDone ? "icons/tick"
                    : isCurrent ? quest.Preset.icon
                    : "icons/lock",
                MarkSide
            ),
        ];
    }
}
