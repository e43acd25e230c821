using SEvent = Hopreel.Game.Seasonal.TimedEvents.EventData.SEvent;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// Counts the levels that the player reaches while the event runs. Each new day counts like a level, because later in the game a level takes weeks.
/// </summary>
public sealed class LevelEventPart : EventPart
{
    const float BarWidth = 420;

    /// <summary>How many levels and new days the player needs together.</summary>
    public int level = 1;

    public override void Advance(SEvent record) => record.progress = Math.Min(level, record.progress + 1);

    public override SceneObject CreateView(SEvent record)
    {
        var bar = new KitBar(BarWidth, BarColour.Gold);
        bar.SetData(level, record.progress, needAnimation: true);
        return new Row(26) { Children = [new Caption("Event.Gifts"), bar] };
    }
}
