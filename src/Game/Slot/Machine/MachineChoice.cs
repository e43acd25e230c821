namespace Hopreel.Game.Slot.Machine;

/// <summary>A slot machine that the player can choose: an entry of content/settings/SlotMachines.json.</summary>
public sealed class MachineChoice
{
    /// <summary>Icon of the machine on the sign at the booth.</summary>
    public string icon = "icons/slot-machine";

    /// <summary>
    /// How many fairs (maps of the game) must be open to the player before the machine
    /// can be chosen. Ignored for the default machine, which is always available.
    /// </summary>
    public int opensAtFair = 1;
}
