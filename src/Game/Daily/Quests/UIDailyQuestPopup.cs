/*
 * Draws the quest from DailyQuestController in ShowQuest, which runs before the window opens, when
 * QuestBegan is raised, and when OnUpdate finds a step or count other than the one last drawn.
 * Layout builds the frame once and must run before ShowQuest, which writes to the panel.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The window with all steps of the current quest, the first at the bottom and the last at the top.</summary>
public sealed class UIDailyQuestPopup : UIPopupWindow
{
    const float ListHeight = 760,
        ButtonWidth = 460;

    readonly KitList list = new(PopupPanel.ContentWidth, ListHeight);
    readonly KitIcon icon = new("icons/coins", 110);
    readonly Caption words = new("", Styles.Body) { Width = 560, Wrap = true };
    PopupPanel panel = null!;
    (int Step, int Count) shown;

    public override void OpenWindow()
    {
        ShowQuest();
        base.OpenWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var quest = DailyQuestController.Instance;
        // Another quest can begin at the same step and count as the one on show, such as 0 and 0,
        // which the comparison in OnUpdate would miss. The handler is removed with the window, or
        // the controller would go on calling it.
        quest.QuestBegan += ShowQuest;
        WhenDestroyed(() => quest.QuestBegan -= ShowQuest);
    }

    protected internal override void Layout()
    {
        var play = new KitButton(ButtonColour.Orange, "Button.Play", ButtonWidth) { WhenClicked = Play };
        Show(
            panel = new PopupPanel("DailyQuest.WeekdayTitle")
            {
                Gap = 24,
                Children = [new Row(20) { Children = [icon, words] }, list, new EndsIn(() => DailyQuestController.Instance.SecondsLeft), play],
            }
        );
    }

    // Shows symbols that arrive on the map while the window is open.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        var quest = DailyQuestController.Instance;
        if (shown != (quest.CurrentStep, quest.ShownCount))
            ShowQuest();
    }

    // Opens the slot machine, where players collect the symbols.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }

    void ShowQuest()
    {
        var quest = DailyQuestController.Instance;
        // Remembers what is drawn, so that OnUpdate rebuilds the rows after a change and not on
        // each update.
        shown = (quest.CurrentStep, quest.ShownCount);
        panel.Ribbon.Title.Key = quest.Preset.title;
        words.Key = SlotMachines.GetCountingTextKey($"{quest.Preset.title}.Text");
        icon.Picture = App.Art.Get(quest.Preset.icon);
        list.Rows.DestroyChildren();
        QuestStepRow? current = null;
        for (int step = quest.Preset.steps.Count - 1; step >= 0; step--)
        {
            var row = list.Rows.Add(new QuestStepRow(quest, step));
            if (step == quest.CurrentStep)
                current = row;
        }
        // After the last step CurrentStep equals the number of steps, so no row matches and the
        // list is not scrolled.
        if (current != null)
            list.ScrollTo(current);
    }
}
