using System.Text.Json.Serialization;
using Hopreel.Common.Ui.Hud;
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
        var counter = new UICurrencyItem(Goods.Of(currencyType)) { Touchable = false, Components = [new Balance()] };
        counter.ShowBalance();
        return counter;
    }

    /// <summary>Keeps a counter up to date, because a gift arrives only some time after its box has been closed.</summary>
    sealed class Balance : Component
    {
        protected override void OnUpdate()
        {
            var counter = (UICurrencyItem)Object;
            counter.CountTo(GameController.Instance.GetCurrency(counter.Type!.Value));
        }
    }
}
