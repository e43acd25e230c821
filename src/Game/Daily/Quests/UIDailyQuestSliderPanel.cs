using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The running quest on the map. What was collected flies in when the player is back there, and fills step after step.</summary>
public sealed class UIDailyQuestSliderPanel : GoalSign
{
    const float RewardSide = 118, BoxSide = 150, CountSeconds = .7f, BoxDelay = .5f, RoofDrop = 460;

    /// <summary>What was collected is counted over the tent's roof, before it flies in.</summary>
    readonly SceneObject roof = new("Roof") { Y = -RoofDrop };

    /// <summary>What was in the boxes of steps that were filled. It comes together in the last of them, and waits when the sign leaves meanwhile.</summary>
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
        var (quest, game) = (Quest, GameController.Instance!);
        quest.QuestBegan += ShowStep;
        WhenDestroyed(() => quest.QuestBegan -= ShowStep);
        game.OnSoftReset += Renew;
        WhenDestroyed(() => game.OnSoftReset -= Renew);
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
            // A newcomer hears first what he is about to see.
            if (TooltipsController.Introduce(Name)) continue;
            IsFilling = true;
            if (HasMore) yield return Wait.For(Run(FillSteps()));
            if (earned.Count == 0)
            {
                ShowStep();
                continue;
            }
            // Another window may have come, or the machine.
            yield return Wait.Until(() => UIGameWindow.IsWatched);
            var title = Quest.IsComplete ? SkeletalTitle.TitleType.Congratulaions : SkeletalTitle.TitleType.Rewards;
            if (UIGameWindow.MayTell) UIMainController.Window<UIOpenGiftBoxPopup>().Open([.. earned], title, box);
            else FlyHome(earned);
            earned.Clear();
            ShowStep();
        }
    }

    IEnumerator<Wait> FillSteps()
    {
        yield return Wait.For(Run(UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(roof, Icon, Quest.Collected - Quest.Shown, Quest.IsDoubled)));
        while (HasMore)
        {
            var reward = Quest.Step.reward;
            Bar.SetData(Quest.Step.goal, Quest.Collected, Quest.Shown, needAnimation: true);
            AudioManager.PlayUISound("progressadd");
            yield return Wait.Seconds(CountSeconds);
            var gifts = Quest.Show();
            if (gifts.Count == 0) yield break;
            AudioManager.PlayUISound("getsinglereward");
            if (reward.box != "") Keep(gifts, reward.box);
            // A small thing needs no ceremony.
            else FlyHome(gifts);
            yield return Wait.Seconds(BoxDelay);
            if (!Quest.IsComplete) ShowStep();
        }
    }

    void FlyHome(List<PendingReward> gifts)
    {
        foreach (var gift in gifts) UIAnimationAssistant.main.Fly(gift, Reward.WorldPosition);
    }

    void Keep(List<PendingReward> gifts, string look)
    {
        box = look;
        foreach (var gift in gifts)
        {
            if (earned.Find(other => other.Goods == gift.Goods) is not { } same)
            {
                earned.Add(gift);
                continue;
            }
            // Coins and more coins are one gift.
            same.Become(same.Left + gift.Left);
            gift.Become(0);
        }
    }

    // Another save has been loaded, and has given what it owed.
    void Renew()
    {
        earned.Clear();
        ShowStep();
    }

    void ShowStep()
    {
        Active = Quest is { IsOpen: true, IsComplete: false };
        if (!Active) return;
        Icon.Picture = App.Art.Get(Quest.Preset.icon);
        Bar.SetData(Quest.Step.goal, Quest.Shown);
        Reward.DestroyChildren();
        var reward = Quest.Step.reward;
        Reward.Add(new PackIcon(reward, reward.box == "" ? RewardSide : BoxSide));
    }
}
