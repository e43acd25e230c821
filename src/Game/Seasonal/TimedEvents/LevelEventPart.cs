using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>Counts the levels that the player reaches while the event runs.</summary>
public sealed class LevelEventPart : EventPart
{
    const float BarWidth = 420;

    /// <summary>How many levels the player has to reach.</summary>
    public int level = 1;

    public override void ReachLevel(SEvent record) => record.progress = Math.Min(level, record.progress + 1);

    public override SceneObject CreateView(SEvent record)
    {
        var bar = new KitBar(BarWidth, BarColour.Gold);
        bar.SetData(level, record.progress, needAnimation: true);
        return new Row(26) { Children = [new Caption("Event.Levels"), bar] };
    }
}
