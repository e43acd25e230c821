namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The part of the save with what the player has collected for tournaments. The game server reads it there.</summary>
public sealed class TournamentData : BaseData
{
    public Part star = new(), clan = new();

    /// <summary>One of the two, as far as the player has seen.</summary>
    public sealed class Part : SavedRecord
    {
        /// <summary>All that has ever reached it, and what the machine has counted since.</summary>
        public int collected, counted;

        /// <summary>Takes part in the round that runs, or in one whose result he has not seen.</summary>
        public bool isEnrolled;

        /// <summary>Has collected something since he takes part.</summary>
        public bool hasBegun;

        /// <summary>From 0 on; −1 for none.</summary>
        public int rank = -1, seenRank = -1;

        /// <summary>When the round ends, or the next begins, in seconds; and the end of the round that the player has read about last. Whether he joins is up to him.</summary>
        public long ends, explained;

        /// <summary>The end of the last round whose result he has looked at.</summary>
        public long seen;
    }
}
