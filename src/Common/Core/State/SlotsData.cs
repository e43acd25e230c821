namespace Hopreel.Common.Core.State;

/// <summary>Base class for the slot machine's statistics in the save.</summary>
public abstract class SlotsData : BaseData
{
    public SSlotMachine slotMachine;

    public override void Update()
    {
        slotMachine.UpdateTimes();
        slotMachine.lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
    }

    public override void Apply() => slotMachine.UpdateTimes();
}
