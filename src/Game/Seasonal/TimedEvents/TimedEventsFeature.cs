using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>Special events, each with its own icon on the map.</summary>
public sealed class TimedEventsFeature : Feature
{
    /// <summary>
    /// Seconds without any other news on the map before an event is announced. The season pass announces its news after a shorter time, so its news
    /// comes first.
    /// </summary>
    const float QuietSeconds = 1.5f;

    public override SavePart[] SaveParts => [SavePart.Of<EventData>("eventData")];

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UISpecialEventPopup>("SpecialEventPopup")];

    public override Action[] Managers => [SpecialEventsController.EnsureCreated];

    // An icon shows its text only if there is no time left to show: when the event has ended with a gift still waiting, or if it has no end.
    public override MapIcon[] Icons =>
        [
            .. SpecialEventSettings.Current.items.Select(item => new MapIcon(item.look.icon, item.look.iconTextKey ?? "HUD.Icon.Event")
            {
                Name = item.look.titleTextKey,
                PrefersLeft = true,
                ShouldShow = () => SpecialEventsController.GetProgress(item) != null,
                OpenWindow = () => UISpecialEventPopup.Open(item),
                SecondsLeft = () => SpecialEventsController.SecondsLeft(item),
                PresentCount = () => SpecialEventsController.GetNextGift(item) != null ? 1 : 0,
                NewsCount = () => SpecialEventsController.IsNew(item) ? 1 : 0,
            }),
        ];

    public override void QueueAnnouncements() => UIGameWindow.Instance!.Run(Announce());

    // Announces each event once: when it begins, or when the player comes to the map after that.
    static IEnumerator<Wait> Announce()
    {
        while (true)
        {
            yield return Wait.Until(static () => SpecialEventsController.UnseenEvent != null);
            yield return Wait.For(UIGameWindow.Instance!.Run(UIGameWindow.WaitUntilMayInterrupt(QuietSeconds)));
            if (UIGameWindow.IsMapVisible && SpecialEventsController.UnseenEvent is { } item)
                UISpecialEventPopup.Open(item);
        }
    }
}
