namespace Hopreel.Game.Reminders;

/// <summary>Notifications that call the player back while the game is minimised, if the player allows them.</summary>
public sealed class RemindersFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIPushEnablePopup>("PushEnablePopup")];

    public override Action[] Managers => [NotificationsController.EnsureCreated];

    // Reminders that belong to no other feature.
    public override IEnumerable<LocalNotification> Reminders
    {
        get
        {
            var game = GameController.Instance;
            DateTime now = App.Clock.LocalTime,
                tomorrow = now.Date.AddDays(1);

            if (game.IsWaitingForNextHeart(out int seconds) && seconds > 0)
                yield return new("HeartsRecovered", now.AddSeconds(seconds), "heart");

            if (StorageController.Part<IAPData>().IAPHistory.GetDaysFromFirstLaunch() == 0)
            {
                yield return new("NewPlayerRecallNotification.1", tomorrow.AddHours(9), "slot-machine");
                yield return new("NewPlayerRecallNotification.2", tomorrow.AddHours(17.5), "tent");
            }
        }
    }
}
