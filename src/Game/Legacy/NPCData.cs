namespace Hopreel.Game.Legacy;

/// <summary>What the player has of each character.</summary>
public sealed class NPCData : BaseData
{
    public List<NPCStats> npcStatList = [];

    public sealed class NPCStats
    {
        public int ID;
        public int Collected;
        public int AvailableMatch3Level;
        public int Level = 1;
        public bool Unlocked;
    }
}
