using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>The timed events that the player takes part in. Each is stored with the name of its kind.</summary>
public sealed class EventData : BaseData, IJsonOnSerializing, IJsonOnDeserialized
{
    static readonly SerializationHelper<SEvent> tags = new(("EventData+SEvent", typeof(SEvent)));

    [JsonIgnore] public List<SEvent> events = [];
    public List<JSONSerializedElement> items = [];

    void IJsonOnSerializing.OnSerializing() => items = tags.Serialize(events);

    void IJsonOnDeserialized.OnDeserialized() => events = tags.Deserialize(items);

    public class SEvent
    {
        public string id = "";
        public SoftCurrencyType currencyType;
        public bool started;
        public int progress;
        public int startDate;
        public int endDate;
        public bool viewedStartCutscene;
        public bool viewedFinishCutscene;
    }
}
