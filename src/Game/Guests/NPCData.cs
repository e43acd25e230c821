namespace Hopreel.Game.Guests;

/// <summary>The guests' part of the save: whom the player has met, and how often.</summary>
public sealed class NPCData : BaseData
{
    /// <summary>A record for each guest. May contain guests that this version of the game does not know.</summary>
    public List<NPCStats> npcStatList = [];

    /// <summary>Adds the guests that are new since the last save.</summary>
    public override void Apply() => NPCController.Instance?.RefreshNPCStatList();

    public sealed class NPCStats : SavedRecord
    {
        public int ID;

        /// <summary>How often the player has met the guest.</summary>
        public int Collected;

        /// <summary>Whether the guest has introduced itself.</summary>
        public bool Unlocked;

        // Never read, but kept in the save for other versions of the game.
        public int AvailableMatch3Level;
        public int Level = 1;
    }
}
