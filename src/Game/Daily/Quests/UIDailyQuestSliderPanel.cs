using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The current quest on the map. When the player comes back there, the collected symbols fly in and fill one step after another.</summary>
public sealed class UIDailyQuestSliderPanel : GoalSign
{
    const float RewardSide = 118, BoxSide = 150, CountSeconds = .7f, BoxDelay = .5f, RoofDrop = 460;

    /// <summary>The place above the tent's roof where the collected symbols are counted before they fly in.</summary>
    readonly SceneObject roof = new("Roof") { Y = -RoofDrop };

    /// <summary>
    /// Gifts from filled steps that come in a box. They are shown together, in the
    /// box of the last step. If the sign is hidden before that, they stay here.
    /// </summary>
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

    /// <summary>Whether the player has collected something and not seen it arrive yet.</summary>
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
            // New players first read what a quest is.
            if (TooltipsController.Introduce(Name)) continue;
            IsFilling = true;
            if (HasMore) yield return Wait.For(Run(FillSteps()));
            if (earned.Count == 0)
            {
                ShowStep();
                continue;
            }
            // Another window or the slot machine may have been opened meanwhile.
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
            // Gifts without a box are small, and need no window.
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
            // Gifts of the same kind are added up.
            same.Become(same.Left + gift.Left);
            gift.Become(0);
        }
    }

    // Another save has been loaded. Its pending rewards were given when it was loaded.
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
