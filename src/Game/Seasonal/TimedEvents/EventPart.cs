using System.Text.Json.Serialization;
using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>One element of a special event, such as its goal or its gifts, and how the event's window shows it.</summary>
[JsonPolymorphic(TypeDiscriminatorPropertyName = "is")]
[JsonDerivedType(typeof(LevelEventPart), "levels")]
[JsonDerivedType(typeof(RewardPart), "rewards")]
[JsonDerivedType(typeof(CurrencyPart), "currency")]
public abstract class EventPart
{
    /// <summary>Called when the event begins for the player.</summary>
    public virtual void Start(SEvent record) { }

    /// <summary>Called when the player reaches a level while the event runs, and on each new day on which they come.</summary>
    public virtual void Advance(SEvent record) { }

    public abstract SceneObject CreateView(SEvent record);
}
