namespace Hopreel.Common.Core.State;

/// <summary>The machine's statistics as they are saved.</summary>
public abstract class SlotsData : BaseData
{
    public SSlotMachine slotMachine;

    public override void Update()
    {
        slotMachine.Stamp();
        slotMachine.lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
    }

    public override void Apply() => slotMachine.Stamp();
}
