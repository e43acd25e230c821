/*
 * Keeps a sign on the map in step with the daily quest. ShowStep paints the current step from
 * Quest.Shown, while Follow, started on enable, waits for Quest.Collected to run ahead and plays
 * the difference. After each bar animation it hands the new total to Quest.Show and gathers the
 * gifts that come back, then opens one box for them.
 */
using Hopreel.Game.Gifts;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Rewards.Quests;

/// <summary>The running quest on the map. What was collected flies in when the player is back there, and fills step after step.</summary>
public sealed class UIDailyQuestSliderPanel : GoalSign
{
    const float RewardSide = 118, CountSeconds = .7f, BoxDelay = .5f;

    public UIDailyQuestSliderPanel() : base("icons/coins", () => Quest.IsComplete ? null : Quest.SecondsLeft)
    {
        Name = "Quest";
        Clicked += () => UIMainController.Open<UIDailyQuestPopup>();
    }

    static DailyQuestController Quest => DailyQuestController.Instance!;

    /// <summary>The map is in front and nobody waits for anything.</summary>
    static bool IsWatched => UIMainController.Instance.WindowCountInQueue() == 1 && UIGameWindow.Instance is { IsHidden: false };

    protected override void OnCreate()
    {
        base.OnCreate();
        Quest.QuestBegan += ShowStep;
        ShowStep();
    }

    protected override void OnDestroy()
    {
        // The controller may be gone before this sign, so the pattern tests it instead of using
        // Quest, which expects an instance.
        if (DailyQuestController.Instance is { } quest) quest.QuestBegan -= ShowStep;
        base.OnDestroy();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Run(Follow());
    }

    IEnumerator<Wait> Follow()
    {
        while (true)
        {
            // Reached again after each pass, also through the continue below, so the flag cannot
            // stay set while nothing fills.
            IsFilling = false;
            yield return Wait.Until(() => IsWatched && Quest is { IsOpen: true, IsComplete: false } && Quest.Collected > Quest.Shown);
            IsFilling = true;
            // With 25 collected and 10 shown, 15 is passed as the number to fly.
            yield return Wait.For(Run(UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(UIGameWindow.Instance!, Icon, Quest.Collected - Quest.Shown)));
            // Steps that are filled together bring their gifts together.
            var gifts = new List<PendingReward>();
            string box = "";
            while (!Quest.IsComplete && Quest.Collected > Quest.Shown)
            {
                // Read before Quest.Show, after which Quest.Step may already be the next step.
                var reward = Quest.Step.reward;
                Bar.SetData(Quest.Step.goal, Quest.Collected, Quest.Shown, needAnimation: true);
                AudioManager.PlayUISound("progressadd");
                yield return Wait.Seconds(CountSeconds);
                var earned = Quest.Show(Quest.Collected);
                // Gifts from earlier rounds are kept and still get their box below.
                if (earned.Count == 0) break;
                gifts.AddRange(earned);
                if (reward.box != "") box = reward.box;
                AudioManager.PlayUISound("getsinglereward");
                yield return Wait.Seconds(BoxDelay);
                // Once the quest is complete, ShowStep would hide the sign before the gift box has
                // opened.
                if (!Quest.IsComplete) ShowStep();
            }
            if (gifts.Count == 0) continue;
            // Another window may have come, or the machine.
            yield return Wait.Until(() => IsWatched);
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(gifts, Quest.IsComplete ? SkeletalTitle.TitleType.Congratulaions : SkeletalTitle.TitleType.Rewards, box);
            ShowStep();
        }
    }

    void ShowStep()
    {
        Active = Quest is { IsOpen: true, IsComplete: false };
        if (!Active) return;
        Icon.Picture = App.Art.Get(Quest.Preset.icon);
        Bar.SetData(Quest.Step.goal, Quest.Shown);
        Reward.DestroyChildren();
        Reward.Add(new PackIcon(Quest.Step.reward, RewardSide));
    }
}
