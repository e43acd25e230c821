namespace Hopreel.Common.Core.State;

/// <summary>The slot machine's statistics since the game was started.</summary>
public sealed class SlotsDataCurrentSession : SlotsData
{
    public override void Apply()
    {
        // Everything starts at 0, except that a series of wins or losses continues from the last run.
        slotMachine = new()
        {
            machineRegVer = slotMachine.machineRegVer,
            sschainWin = slotMachine.sschainWin,
            sschainLost = slotMachine.sschainLost,
        };
        base.Apply();
    }
}
