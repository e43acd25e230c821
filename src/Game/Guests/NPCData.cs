namespace Hopreel.Game.Guests;

/// <summary>Whom of the guests the player has met, and how often.</summary>
public sealed class NPCData : BaseData
{
    /// <summary>Also of guests whom this version of the game does not know.</summary>
    public List<NPCStats> npcStatList = [];

    /// <summary>Who has moved in since the last save is in it from now on.</summary>
    public override void Apply() => NPCController.Instance?.RefreshNPCStatList();

    public sealed class NPCStats : SavedRecord
    {
        public int ID;

        /// <summary>How often they have met.</summary>
        public int Collected;

        /// <summary>The guest has said who he is.</summary>
        public bool Unlocked;

        // Kept, but not read.
        public int AvailableMatch3Level;
        public int Level = 1;
    }
}
