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

    public override SavePart[] SaveParts => [SavePart.Of<DailyBonusData>("dailyBonusData")];

    public override Action[] Managers => [DailyBonusController.EnsureCreated];

    public override MapIcon[] Icons =>
        [
            new("icons/daily-bonus", "HUD.Icon.DailyBonus")
            {
                Importance = Importance.High,
                PresentCount = () => (DailyBonusController.Instance.IsBoxReady ? 1 : 0) + (DailyBonusController.Instance.IsTargetGiftReady ? 1 : 0),
                OpenWindow = () => UIMainController.Open<UIDailyBonusPopup>(),
                OpensAbove = settings => settings.DailyBonusOpenMatch3Level,
                SecondsLeft = () => DailyBonusController.Instance.IsBoxReady ? null : DailyBonusController.Instance.SecondsToNextBox,
            },
        ];

    // Asks the player whether reminders may be shown, once they have opened a box and know that another one
    // comes. If they quit the game without an answer, they are asked again some days later, three times in all.
    public override TooltipData[] Tooltips =>
        [
            new WindowTooltip("PushEnablePopup", _ =>
                Device.Notifications != null && !GameController.HasPush && StorageController.Part<DailyBonusData>().lastTime > 0
            )
            {
                MaxTimes = 3,
            },
        ];

    public override IEnumerable<LocalNotification> Reminders
    {
        get
        {
            if (!DailyBonusController.IsOpen)
                yield break;
            DateTime now = App.Clock.LocalTime,
                evening = now.Date.AddHours(20);
            bool isForToday = DailyBonusController.Instance.IsBoxReady && now < evening;
            if (GameController.Instance.GameSettings.newDailyBonus)
                yield return new("DailyBonusNotification", isForToday ? evening : evening.AddDays(1), "daily-bonus", "DailyBonusPopup");
            // These reminders promise a return gift.
            if (DailyBonusController.Instance.HasPlayedForReturnGift)
                foreach (int days in GameController.Instance.GameSettings.rewardDays)
                    yield return new($"MissingFor{days}Days", now.Date.AddDays(days + 1).AddHours(18), "rabbit-hat");
        }
    }

    public override void Register()
    {
        UIAskAdsPopup.CreateNextGiftRow.Supply(static leave => DailyBonusController.IsOpen ? new NextBoxRow(leave) : null);
        // The first of these events come before there is a save.
        AnalyticsController.MoreFigures.Supply("day", static () => DailyBonusController.HasInstance ? DailyBonusController.Instance.LatestDay : 0);
    }

    public override void QueueAnnouncements() => UIGameWindow.Instance!.Run(OpenReadyGifts());

    // Opens the window for the return gift after a long absence, otherwise the window for today's box. If both are ready,
    // today's box waits until the player has played, because MayInterruptNow allows only one such window until then.
    static IEnumerator<Wait> OpenReadyGifts()
    {
        var bonus = DailyBonusController.Instance;
        yield return Wait.Until(() => GameServerTimer.CanStartNewDay);
        // New players should look at the slot machine first.
        bool hasPlayed = GameController.Instance.GetSpinCount() > 0;
        while (bonus.ShouldOfferReturnGift || (hasPlayed && bonus.IsBoxReady))
        {
            yield return Wait.Until(static () => UIGameWindow.MayInterruptNow);
            if (bonus.ShouldOfferReturnGift)
                bonus.OfferReturnGift();
            else
            {
                if (bonus.IsBoxReady)
                    UIMainController.Open<UIDailyBonusPopup>();
                yield break;
            }
        }
    }
}
