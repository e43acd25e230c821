using Hopreel.Game.Core.Save;

namespace Hopreel.Game.Slot;

/// <summary>The machine's statistics of this session.</summary>
public sealed class SlotsDataCurrentSession : BaseData
{
    public SSlotMachine slotMachine;

    public void InitOrUpdateMachineData() => slotMachine.Stamp();

    public override void Update()
    {
        InitOrUpdateMachineData();
        slotMachine.lastSaveTime = DateTimeUtils.GetCurrentTime().ToString();
    }

    public override void Apply()
    {
        slotMachine.Stamp();
        // These begin anew with each launch; the others go on.
        slotMachine.machWakeupCount = slotMachine.playCount = slotMachine.lackCarrotsCount = 0;
    }
}
