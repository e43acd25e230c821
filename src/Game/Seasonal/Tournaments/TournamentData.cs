namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Part of the save: what the player has collected for the tournaments. The game server reads it there.</summary>
public sealed class TournamentData : BaseData
{
    public Part star = new(),
        clan = new();

    /// <summary>One of the two tournaments, as far as the player has seen it.</summary>
    public sealed class Part : SavedRecord
    {
        /// <summary>
        /// All symbols that have ever counted for the tournament, and those that the machine has counted but that have not arrived yet.
        /// </summary>
        public int collected,
            counted;

        /// <summary>Whether the player takes part in the current round, or in one whose result they have not taken yet.</summary>
        public bool isEnrolled;

        /// <summary>Whether the player has collected anything since they joined.</summary>
        public bool hasBegun;

        /// <summary>The player's rank, and the rank that they saw last. The first rank is 0; −1 for no rank.</summary>
        public int rank = -1,
            seenRank = -1;

        /// <summary>
        /// When the round ends or the next one begins, in seconds since 1970; and the end of the round that the player has last read about, whether
        /// they joined it or not.
        /// </summary>
        public long ends,
            explained;

        /// <summary>The end of the last round whose result the player has looked at.</summary>
        public long seen;
    }
}
