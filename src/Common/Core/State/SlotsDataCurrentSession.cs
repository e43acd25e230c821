namespace Hopreel.Common.Core.State;

/// <summary>The machine's statistics of this session: since the game was started.</summary>
public sealed class SlotsDataCurrentSession : SlotsData
{
    public override void Apply()
    {
        // A row of wins or losses goes on after a break.
        slotMachine = new() { machineRegVer = slotMachine.machineRegVer, sschainWin = slotMachine.sschainWin, sschainLost = slotMachine.sschainLost };
        base.Apply();
    }
}
