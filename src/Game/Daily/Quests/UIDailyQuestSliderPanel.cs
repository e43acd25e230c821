using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Daily.Quests;

/// <summary>
/// A sign on the map with the current quest. When the player comes back to the map, the collected symbols fly in and fill one step after another.
/// </summary>
public sealed class UIDailyQuestSliderPanel : GoalSign
{
    const float RewardSide = 118,
        BoxSide = 150,
        CountSeconds = .7f,
        BoxDelay = .5f;

    /// <summary>
    /// Gifts for filled steps, if these gifts come in a box. They are shown together, in the box
    /// of the last step. If the sign is hidden before that, the gifts stay in this list.
    /// </summary>
    readonly List<PendingReward> boxedGifts = [];

    string boxLook = "";

    public UIDailyQuestSliderPanel()
        : base("icons/coins", () => Quest.IsComplete ? null : Quest.SecondsLeft)
    {
        Name = "Quest";
        Clicked += () =>
        {
            TooltipsController.MarkAsKnown(Name);
            UIMainController.Open<UIDailyQuestPopup>();
        };
    }

    static DailyQuestController Quest => DailyQuestController.Instance;

    public override bool HasUnshownProgress => HasUnshownSymbols || boxedGifts.Count > 0;

    /// <summary>Whether the player has collected symbols that they have not seen arrive on the map yet.</summary>
    static bool HasUnshownSymbols => Quest is { IsOpen: true, IsComplete: false } && Quest.CollectedCount > Quest.ShownCount;

    protected override void OnCreate()
    {
        base.OnCreate();
        var (quest, game) = (Quest, GameController.Instance);
        quest.QuestBegan += ShowStep;
        WhenDestroyed(() => quest.QuestBegan -= ShowStep);
        game.OnSoftReset += OnSoftReset;
        WhenDestroyed(() => game.OnSoftReset -= OnSoftReset);
        ShowStep();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Run(ShowProgress());
    }

    IEnumerator<Wait> ShowProgress()
    {
        while (true)
        {
            IsFilling = false;
            yield return Wait.Until(() => HasUnshownProgress && UIGameWindow.IsQuiet);
            // For new players, first shows the tooltip that explains what a quest is.
            if (TooltipsController.TryShowTooltipOf(Name))
                continue;
            IsFilling = true;
            if (HasUnshownSymbols)
                yield return Wait.For(Run(FillSteps()));
            if (boxedGifts.Count == 0)
            {
                ShowStep();
                continue;
            }
            // Waits for the map, because the player may have opened another window or the slot machine meanwhile.
            yield return Wait.Until(() => UIGameWindow.IsMapVisible);
            var title = Quest.IsComplete ? SkeletalTitle.TitleType.Congratulaions : SkeletalTitle.TitleType.Rewards;
            if (UIGameWindow.MayInterrupt)
                UIMainController.Window<UIOpenGiftBoxPopup>().Open([.. boxedGifts], title, boxLook);
            else
                GiveAtOnce(boxedGifts);
            boxedGifts.Clear();
            ShowStep();
        }
    }

    IEnumerator<Wait> FillSteps()
    {
        yield return Wait.For(Run(UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(Icon, Quest.CollectedCount - Quest.ShownCount, Quest.IsDoubled)));
        while (HasUnshownSymbols)
        {
            var reward = Quest.Step.reward;
            Bar.SetData(Quest.Step.goal, Quest.CollectedCount, Quest.ShownCount, needAnimation: true);
            AudioManager.PlayUISound("progressadd");
            yield return Wait.Seconds(CountSeconds);
            // In front of any window but the list of steps, the gift would come out of nowhere. The symbols fly again when the player is back.
            if (!UIGameWindow.IsMapVisible && !UIMainController.Window<UIDailyQuestPopup>().IsWindowVisible())
                yield break;
            var gifts = Quest.Advance();
            if (gifts.Count == 0)
                yield break;
            AudioManager.PlayUISound("getsinglereward");
            if (reward.box != "")
            {
                boxedGifts.AddRange(gifts);
                boxLook = reward.box;
            }
            // Gives gifts without a box at once, because they are small and need no window.
            else
                GiveAtOnce(gifts);
            yield return Wait.Seconds(BoxDelay);
            if (!Quest.IsComplete)
                ShowStep();
        }
    }

    void GiveAtOnce(List<PendingReward> gifts)
    {
        foreach (var gift in gifts)
            UIAnimationAssistant.main.Fly(gift, Reward.WorldPosition);
    }

    // Called when another save has been loaded. Empties the box, because the pending rewards of a save are given when it is loaded.
    void OnSoftReset()
    {
        boxedGifts.Clear();
        ShowStep();
    }

    void ShowStep()
    {
        Active = Quest is { IsOpen: true, IsComplete: false };
        if (!Active)
            return;
        Icon.Picture = App.Art.Get(Quest.Preset.icon);
        Bar.SetData(Quest.Step.goal, Quest.ShownCount);
        Reward.DestroyChildren();
        var reward = Quest.Step.reward;
        Reward.Add(new PackIcon(reward, reward.box == "" ? RewardSide : BoxSide));
    }
}
