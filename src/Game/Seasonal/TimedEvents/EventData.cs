using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>The timed events that the player takes part in. Each is stored with the name of its kind; those of kinds that this build does not know stay as they are.</summary>
public sealed class EventData : BaseData, IJsonOnSerializing, IJsonOnDeserialized
{
    static readonly SerializationHelper<SEvent> tags = new(("EventData+SEvent", typeof(SEvent)));

    [JsonIgnore] public List<SEvent> events = [];
    public List<JSONSerializedElement> items = [];

    void IJsonOnSerializing.OnSerializing() => items = [.. items.Where(item => !tags.Knows(item)), .. tags.Serialize(events)];

    void IJsonOnDeserialized.OnDeserialized() => events = tags.Deserialize(items);

    /// <summary>How far the player is in that event; null when it has never begun for him.</summary>
    public SEvent? GetEventSave(string id)
    {
        foreach (var record in events)
            if (record.id == id) return record;
        return null;
    }

    public class SEvent : SavedRecord
    {
        public string id = "";
        public bool started;
        public int progress;
        public int startDate;

        /// <summary>The player has seen its curtain open.</summary>
        public bool viewedStartCutscene;

        /// <summary>The levels whose gifts were taken.</summary>
        public List<int> rewards = [];

        // Kept, but not read.
        public SoftCurrencyType currencyType;
        public int endDate;
        public bool viewedFinishCutscene;
        public List<int> cutscenes = [];
    }
}
