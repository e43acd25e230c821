namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Part of the save: the player's part in the tournaments. The game server reads from it how much the player has collected.</summary>
public sealed class TournamentData : BaseData
{
    public Part star = new(),
        clan = new();

    /// <summary>What the save contains about one of the two tournaments.</summary>
    public sealed class Part : SavedRecord
    {
        /// <summary>How much the player has ever collected for the tournament. A symbol counts for more if the bet was higher.</summary>
        public int collected;

        /// <summary>
        /// What the player has collected at the slot machine since the last time that it was added to <see cref="collected"/>. The server counts both.
        /// </summary>
        public int counted;

        /// <summary>
        /// The value of <see cref="collected"/> when the player joined the round. What they have collected since is their score. The highest value until the
        /// server has told it, as in saves of older builds.
        /// </summary>
        public long start = long.MaxValue;

        /// <inheritdoc cref="RemoteTriggerS.countsuntil"/>
        public long countsUntil;

        /// <inheritdoc cref="RemoteTriggerS.roundbegin"/>
        public long roundBegin;

        /// <inheritdoc cref="RemoteTriggerS.roundend"/>
        public long roundEnd;

        /// <summary>Whether the player takes part in the current round, or in one whose result they have not taken yet.</summary>
        public bool isEnrolled;

        /// <summary>Whether the player has collected anything since they joined.</summary>
        public bool hasBegun;

        /// <summary>The current rank. The first rank is 0. −1 if there is no rank.</summary>
        public int rank = -1;

        /// <summary>The rank that the player saw last. The first rank is 0. −1 if there is none.</summary>
        public int seenRank = -1;

        /// <summary>
        /// The Unix time at which the current round ends or, between two rounds, the next one begins. While a result is waiting: when its round ended.
        /// </summary>
        public long ends;

        /// <summary>
        /// The value of <see cref="ends"/> for the last round whose introduction the player has read, whether they joined the round or not.
        /// </summary>
        public long explained;

        /// <summary>The value of <see cref="ends"/> for the last round whose result the player has looked at.</summary>
        public long seen;
    }
}
