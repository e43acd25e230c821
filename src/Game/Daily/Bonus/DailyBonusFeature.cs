using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Slot.View;
using Hopreel.Phone;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>A gift box for each day on which the player comes, and a return gift after a long absence.</summary>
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

    // Asks the player whether reminders may be shown, once they have opened a box and know that
    // another one comes. If they quit the game without an answer, they are asked again on another day.
    public override TooltipData[] Tooltips =>
    [
        new WindowTooltip("PushEnablePopup", _ => Device.Notifications != null && !GameController.HasPush && StorageController.Part<DailyBonusData>().lastTime > 0) { Times = 3 },
    ];

    public override IEnumerable<LocalNotification> Reminders
    {
        get
        {
            if (!GameController.Instance!.IsAbove(settings => settings.DailyBonusOpenMatch3Level)) yield break;
            DateTime now = App.Clock.Local, evening = now.Date.AddHours(20);
            bool isForToday = DailyBonusController.Instance!.Waits && now < evening;
            yield return new("DailyBonusNotification", isForToday ? evening : evening.AddDays(1), "daily-bonus", "DailyBonusPopup");
        }
    }

    public override void Register() => UIAskAdsPopup.ComesByItself.Bring(static leave => new NextBox(leave));

    public override void Greet() => UIGameWindow.Instance!.Run(ShowWhatIsNew());

    // Opens one window on each visit. After a long absence this is the return gift; today's box then comes once the player has played.
    static IEnumerator<Wait> ShowWhatIsNew()
    {
        var bonus = DailyBonusController.Instance!;
        yield return Wait.Until(() => GameServerTimer.IsKnown);
        // New players should look at the slot machine first.
        bool hasPlayed = GameController.Instance!.GetSpinCount() > 0;
        while (bonus.WantsToGreet || (hasPlayed && bonus.Waits))
        {
            yield return Wait.Until(static () => UIGameWindow.MayTellNow);
            if (bonus.WantsToGreet) bonus.Greet();
            else
            {
                if (bonus.Waits) UIMainController.Open<UIDailyBonusPopup>();
                yield break;
            }
        }
    }
}
