namespace Hopreel.Game.Slot.Statistics;

/// <summary>The machine's statistics of this session.</summary>
public sealed class SlotsDataCurrentSession : SlotsData
{
    public override void Apply()
    {
        base.Apply();
        // These begin anew with each launch; the others go on.
        slotMachine.machWakeupCount = slotMachine.playCount = slotMachine.lackCarrotsCount = 0;
    }
}
