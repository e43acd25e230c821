using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>Special events, each with an icon on the map while it runs.</summary>
public sealed class TimedEventsFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<EventData>("eventData")];

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UISpecialEventPopup>("SpecialEventPopup")];

    public override Action[] Managers => [SpecialEventsController.Wake];

    public override MapIcon[] Icons =>
    [
        .. SpecialEventSettings.Current.items.Select(item => new MapIcon(item.look.icon, item.look.titleTextKey)
        {
            OnLeft = true, Importance = Importance.High, When = () => SpecialEventsController.RunOf(item) != null, Opens = () => UISpecialEventPopup.Open(item),
            SecondsLeft = () => SpecialEventsController.SecondsLeft(item),
            Waits = () => SpecialEventsController.GiftOf(item) != null ? 1 : 0, Holds = () => SpecialEventsController.IsNew(item) ? 1 : 0,
        }),
    ];
}
