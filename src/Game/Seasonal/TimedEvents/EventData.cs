using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// Part of the save: the special events that the player takes part in. Each is stored with the name of its type. Events of types that this build does
/// not know are kept unchanged.
/// </summary>
public sealed class EventData : BaseData, IJsonOnSerializing, IJsonOnDeserialized
{
    static readonly SerializationHelper<SEvent> serializer = new(("EventData+SEvent", typeof(SEvent)));

    [JsonIgnore]
    public List<SEvent> events = [];
    public List<JSONSerializedElement> items = [];

    void IJsonOnSerializing.OnSerializing() => items = [.. items.Where(item => !serializer.Knows(item)), .. serializer.Serialize(events)];

    void IJsonOnDeserialized.OnDeserialized() => events = serializer.Deserialize(items);

    /// <summary>The player's progress in the event. Null if the event has never begun for the player.</summary>
    public SEvent? GetEventSave(string id)
    {
        foreach (var record in events)
            if (record.id == id)
                return record;
        return null;
    }

    public class SEvent : SavedRecord
    {
        public string id = "";
        public bool started;
        public int progress;
        public int startDate;

        /// <summary>The last day that has counted in the event, as <see cref="DateTimeUtils.TryStartNewDay"/> stores it.</summary>
        public int day;

        /// <summary>Whether the player has opened the event's window.</summary>
        public bool viewedStartCutscene;

        /// <summary>The <see cref="RewardPart.RewardEventData.level"/> of each gift that the player has got.</summary>
        public List<int> rewards = [];

        // The fields below are stored, but never read.
        public SoftCurrencyType currencyType;
        public int endDate;
        public bool viewedFinishCutscene;
        public List<int> cutscenes = [];
    }
}
