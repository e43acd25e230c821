using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>Special events, each with an icon on the map while it runs.</summary>
public sealed class TimedEventsFeature : Feature
{
    /// <summary>
    /// Seconds without any other news on the map before an event is announced. News of the season pass waits less, so it comes first.
    /// </summary>
    const float Calm = 1.5f;

    public override SavePart[] Save => [SavePart.Of<EventData>("eventData")];

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UISpecialEventPopup>("SpecialEventPopup")];

    public override Action[] Managers => [SpecialEventsController.Wake];

    public override MapIcon[] Icons =>
    [
        .. SpecialEventSettings.Current.items.Select(item => new MapIcon(item.look.icon, "HUD.Icon.Event")
        {
            Name = item.look.titleTextKey, OnLeft = true, When = () => SpecialEventsController.RunOf(item) != null, Opens = () => UISpecialEventPopup.Open(item),
            SecondsLeft = () => SpecialEventsController.SecondsLeft(item),
            Waits = () => SpecialEventsController.GiftOf(item) != null ? 1 : 0, Holds = () => SpecialEventsController.IsNew(item) ? 1 : 0,
        }),
    ];

    public override void Greet() => UIGameWindow.Instance!.Run(Announce());

    // Announces each event once: when it begins, or when the player comes to the map after that.
    static IEnumerator<Wait> Announce()
    {
        while (true)
        {
            yield return Wait.Until(static () => SpecialEventsController.Unseen != null);
            yield return Wait.For(UIGameWindow.Instance!.Run(UIGameWindow.WaitForTurn(Calm)));
            if (UIGameWindow.IsWatched && SpecialEventsController.Unseen is { } item) UISpecialEventPopup.Open(item);
        }
    }
}
