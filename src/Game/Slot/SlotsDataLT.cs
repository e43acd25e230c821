using Hopreel.Game.Core.Save;

namespace Hopreel.Game.Slot;

/// <summary>The machine's statistics since the player began.</summary>
public sealed class SlotsDataLT : BaseData
{
    public SSlotMachine slotMachine;

    public void InitOrUpdateMachineData() => slotMachine.Stamp();

    public override void Update()
    {
        InitOrUpdateMachineData();
        slotMachine.lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
    }

    public override void Apply() => slotMachine.Stamp();
}
