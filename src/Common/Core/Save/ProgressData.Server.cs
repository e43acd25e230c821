namespace Hopreel.Common.Core.Save;

/// <summary>What the save records about the game servers on which the player has played.</summary>
partial class ProgressData
{
    /// <summary>
    /// A random value that changes after each comparison with the server's copy. If the copy has the same value as the save here, it was sent from this
    /// computer, even if a power loss has since undone the latest changes here.
    /// </summary>
    public string syncValue = "";

    /// <summary>The date of the server's copy on which this save is based, in seconds since 1970 by the server's clock. −1 if there is none yet.</summary>
    public long LastSaveDate = -1;

    /// <summary>The history of this save. It shows whether one save is a continuation of another.</summary>
    public PlayedMoments Moments = new();

    /// <summary>
    /// Counts the rewards that the player was given and the choices that they have made, such as a new name. It never decreases. When saves are compared,
    /// a change of it counts as progress, like a new level or more coins.
    /// </summary>
    public int Deeds;

    /// <summary>The number of the last gift from the game server that the player has received. The server repeats all gifts with higher numbers.</summary>
    public long LastGrant;

    /// <summary>Like <see cref="LastGrant"/>, but only for gifts in letters from the fair. −1 if it is not known which gift that was.</summary>
    public long LastLetter = -1;

    /// <summary>The player's tag on the server that <see cref="LastGrant"/> refers to. Empty before the first login.</summary>
    public string GrantedTo = "";

    /// <summary>The last <see cref="LastGrant"/> and <see cref="LastSaveDate"/> on other servers, by the player's tag there.</summary>
    public Dictionary<string, long> GrantsElsewhere = [],
        SavesElsewhere = [];

    // Not drawn from the game's own random numbers: the values must differ even between runs with the same seed.
    public void UpdateSyncValue() => syncValue = Random.Shared.Next(int.MinValue, int.MaxValue).ToString();
}
