namespace Hopreel.Common.Core.Save;

/// <summary>What the save records about the game servers on which the player has played.</summary>
partial class ProgressData
{
    /// <summary>
    /// A random value that changes after each comparison with the server's copy. If the server's copy has the same value as the local save, this computer has
    /// sent that copy, even if a power loss has since undone the latest local changes.
    /// </summary>
    public string syncValue = "";

    /// <summary>The Unix time of the server's copy on which this save is based, by the server's clock. −1 if there is no such copy yet.</summary>
    public long LastSaveDate = -1;

    /// <summary>The history of this save. It shows whether one save is a continuation of another.</summary>
    public PlayedMoments Moments = new();

    /// <summary>
    /// The number of rewards that the player was given and of choices that they have made, such as a new name. Never decreases. When saves are compared, a
    /// change of this number counts as progress, like a new level or more coins.
    /// </summary>
    public int Deeds;

    /// <summary>
    /// The number of the last gift from the game server that the player has received. The server keeps sending all gifts with higher numbers until the player
    /// has received them.
    /// </summary>
    public long LastGrant;

    /// <summary>Like <see cref="LastGrant"/>, but only for gifts in letters from the fair. −1 if the number is not known.</summary>
    public long LastLetter = -1;

    /// <summary>The player's tag on the server that <see cref="LastGrant"/> refers to. Empty before the first login.</summary>
    public string GrantedTo = "";

    /// <summary>The <see cref="LastGrant"/> of each other server, by the player's tag there.</summary>
    public Dictionary<string, long> GrantsElsewhere = [];

    /// <summary>The <see cref="LastSaveDate"/> of each other server, by the player's tag there.</summary>
    public Dictionary<string, long> SavesElsewhere = [];

    // Does not use RandFuncs, because the values must differ even between runs with the same seed.
    public void UpdateSyncValue() => syncValue = Random.Shared.Next(int.MinValue, int.MaxValue).ToString();
}
