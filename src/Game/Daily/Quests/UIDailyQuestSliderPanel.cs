using Hopreel.Game.Gifts;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Rewards;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The running quest on the map. What was collected flies in when the player is back there, and fills step after step.</summary>
public sealed class UIDailyQuestSliderPanel : GoalSign
{
    const float RewardSide = 118, CountSeconds = .7f, BoxDelay = .5f, RoofDrop = 460;

    /// <summary>What was collected is counted over the tent's roof, before it flies in.</summary>
    readonly SceneObject roof = new("Roof") { Y = -RoofDrop };

    /// <summary>Gifts of the steps that were filled, which come together in one box. They wait when the sign leaves meanwhile.</summary>
    readonly List<PendingReward> earned = [];

    string box = "";

    public UIDailyQuestSliderPanel() : base("icons/coins", () => Quest.IsComplete ? null : Quest.SecondsLeft)
    {
        Name = "Quest";
        Clicked += () =>
        {
            TooltipsController.LeaveOut(Name);
            UIMainController.Open<UIDailyQuestPopup>();
        };
        Add(roof);
    }

    static DailyQuestController Quest => DailyQuestController.Instance!;

    public override bool HasNews => HasMore || earned.Count > 0;

    /// <summary>More was collected than the player has seen.</summary>
    static bool HasMore => Quest is { IsOpen: true, IsComplete: false } && Quest.Collected > Quest.Shown;

    protected override void OnCreate()
    {
        base.OnCreate();
        var quest = Quest;
        quest.QuestBegan += ShowStep;
        WhenDestroyed(() => quest.QuestBegan -= ShowStep);
        ShowStep();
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
            IsFilling = false;
            yield return Wait.Until(() => HasNews && UIGameWindow.IsQuiet);
            IsFilling = true;
            if (HasMore) yield return Wait.For(Run(FillSteps()));
            if (earned.Count == 0) continue;
            // Another window may have come, or the machine.
            yield return Wait.Until(() => UIGameWindow.IsWatched);
            var title = Quest.IsComplete ? SkeletalTitle.TitleType.Congratulaions : SkeletalTitle.TitleType.Rewards;
            UIMainController.Window<UIOpenGiftBoxPopup>().Open([.. earned], title, box);
            earned.Clear();
            ShowStep();
        }
    }

    IEnumerator<Wait> FillSteps()
    {
        yield return Wait.For(Run(UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(roof, Icon, Quest.Collected - Quest.Shown)));
        while (HasMore)
        {
            var reward = Quest.Step.reward;
            Bar.SetData(Quest.Step.goal, Quest.Collected, Quest.Shown, needAnimation: true);
            AudioManager.PlayUISound("progressadd");
            yield return Wait.Seconds(CountSeconds);
            var gifts = Quest.Show();
            if (gifts.Count == 0) yield break;
            earned.AddRange(gifts);
            if (reward.box != "") box = reward.box;
            AudioManager.PlayUISound("getsinglereward");
            yield return Wait.Seconds(BoxDelay);
            if (!Quest.IsComplete) ShowStep();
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
