using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>A box for each day that the player comes, and one for who has long been away.</summary>
public sealed class DailyBonusFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [WindowTemplate.Of<UIDailyBonusPopup>("DailyBonusPopup"), WindowTemplate.Of<UIMissingForNDaysPopup>("MissingForNDaysPopup")];

    public override SavePart[] Save => [SavePart.Of<DailyBonusData>("dailyBonusData")];

    public override Action[] Managers => [DailyBonusController.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/daily-bonus", "HUD.Icon.DailyBonus")
        {
            Importance = Importance.High,
            Waits = () => (DailyBonusController.Instance!.Waits ? 1 : 0) + (DailyBonusController.Instance.IsTargetGiftReady ? 1 : 0),
            Opens = () => UIMainController.Open<UIDailyBonusPopup>(),
            SecondsLeft = () => DailyBonusController.Instance!.Waits ? null : DailyBonusController.Instance.SecondsToNext,
        },
    ];

    public override void Greet() => InvokeHelper.Invoke(ShowWhatIsNew, Wait.Until(() => GameServerTimer.IsKnown));

    // A newcomer looks at the machine first.
    static void ShowWhatIsNew()
    {
        if (DailyBonusController.Instance!.ReturnGift != null) UIMainController.Window<UIMissingForNDaysPopup>().OpenWindowInQueue();
        if (GameController.Instance!.GetSpinCount() > 0 && DailyBonusController.Instance.Waits) UIMainController.Window<UIDailyBonusPopup>().OpenWindowInQueue();
    }
}
