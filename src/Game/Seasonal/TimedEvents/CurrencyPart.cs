using System.Text.Json.Serialization;
using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// A currency that is used only in the event, such as cups. The event's gifts may contain it, and the event's window shows how much the player has.
/// </summary>
public sealed class CurrencyPart : EventPart
{
    [JsonConverter(typeof(JsonStringEnumConverter<SoftCurrencyType>))]
    public SoftCurrencyType currencyType = SoftCurrencyType.EventCup;

    public override void Start(SEvent record)
    {
        record.currencyType = currencyType;
        GameController.Instance.AddCurrency(0, currencyType);
    }

    public override SceneObject CreateView(SEvent record)
    {
        var pill = new KitPill(Goods.Of(currencyType).Icon);
        pill.Number.Text = Language.FormatNumber(GameController.Instance.GetCurrency(currencyType));
        return pill;
    }
}
