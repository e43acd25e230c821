/*
 * Hooks the daily bonus, the daily quest and the wheel into the game through the overrides of
 * Feature. The bonus and quest lambdas look up their controller's Instance when they are called,
 * so the controllers in Managers must be awake by then. Greet holds back its windows until the
 * server time is known.
 */
using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Rewards.Quests;
using Hopreel.Game.Rewards.Wheel;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Rewards;

/// <summary>Something new every day: the daily bonus, quests and the bonus wheel.</summary>
public sealed class RewardsFeature : Feature
{
    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIDailyBonusPopup>("DailyBonusPopup"),
        WindowTemplate.Of<UIMissingForNDaysPopup>("MissingForNDaysPopup"),
        WindowTemplate.Of<UIDailyQuestPopup>("DailyQuestPopup"),
        WindowTemplate.Of<UIWheelWindow>("Turnplate"),
    ];

    public override SavePart[] Save => [SavePart.Of<DailyBonusData>("dailyBonusData"), SavePart.Of<DailyQuestData>("dailyQuestData"), SavePart.Of<WheelData>("turnplateData")];

    public override Action[] Managers => [DailyBonusController.Wake, DailyQuestController.Wake, WheelController.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/daily-bonus", "HUD.Icon.DailyBonus")
        {
            // Waits adds one for a waiting bonus and one for a ready target gift, so both together
            // give 2. SecondsLeft is null while a bonus waits, as there is no next one to count
            // down to yet.
            Importance = Importance.High,
            Waits = () => (DailyBonusController.Instance!.Waits ? 1 : 0) + (DailyBonusController.Instance.IsTargetGiftReady ? 1 : 0),
            Opens = () => UIMainController.Open<UIDailyBonusPopup>(),
            SecondsLeft = () => DailyBonusController.Instance!.Waits ? null : DailyBonusController.Instance.SecondsToNext,
        },
        new("icons/bonus-wheel", "HUD.Icon.Wheel")
        {
            Waits = () => WheelController.HasFreeTurn ? 1 : 0,
            Opens = () => UIMainController.Open<UIWheelWindow>(),
            OpensAbove = settings => settings.TurnplateOpenLevel,
        },
    ];

    /// <summary>
    /// The second argument matches a name set elsewhere: "Quest" in UIDailyQuestSliderPanel,
    /// "HUD.Icon.Wheel" in Icons. Change both together.
    /// </summary>
    public override TooltipData[] Tooltips =>
    [
        // While its first step fills, or was just seen to.
        new BubbleTooltip("Tooltip.Quests", "Quest", _ => DailyQuestController.Instance is { IsOpen: true, CurrentStep: <= 1 }) { Importance = Importance.High },
        new BubbleTooltip("Tooltip.Wheel", "HUD.Icon.Wheel", game => game.IsAbove(settings => settings.TurnplateOpenLevel)),
    ];

    public override GoalSign[] Signs => [new UIDailyQuestSliderPanel()];

    public override string[] Pictures => ["wheel"];

    public override void Greet() => InvokeHelper.Invoke(ShowWhatIsNew, Wait.Until(() => GameServerTimer.IsKnown));

    // A newcomer looks at the machine first.
    static void ShowWhatIsNew()
    {
        // Queued ahead of the daily bonus and without asking for a spin. One call can queue both
        // windows.
        if (DailyBonusController.Instance!.ReturnGift != null) UIMainController.Window<UIMissingForNDaysPopup>().OpenWindowInQueue();
        if (GameController.Instance!.GetSpinCount() > 0 && DailyBonusController.Instance.Waits) UIMainController.Window<UIDailyBonusPopup>().OpenWindowInQueue();
    }
}
