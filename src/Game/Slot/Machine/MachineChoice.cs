namespace Hopreel.Game.Slot.Machine;

/// <summary>A machine that may stand in the booth.</summary>
public sealed class MachineChoice
{
    /// <summary>How the sign at the booth shows it.</summary>
    public string icon = "icons/slot-machine";

    /// <summary>So many fairs must be open to the player.</summary>
    public int opensAtFair = 1;
}
