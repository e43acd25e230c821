namespace Hopreel.Common.Core.Save;

/// <summary>What the save remembers of the game servers where the player has been.</summary>
partial class ProgressData
{
    /// <summary>Another one after each comparison with the server's copy: by that a computer knows what it has sent since, though a power cut took it here.</summary>
    public string syncValue = "";

    /// <summary>The server's date of the copy that this save follows; −1 before the first.</summary>
    public long LastSaveDate = -1;

    /// <summary>By this two saves tell whether one has gone on from the other.</summary>
    public PlayedMoments Moments = new();

    /// <summary>How often the player was given something, or has chosen something for himself. It only grows, and counts like levels and coins.</summary>
    public int Deeds;

    /// <summary>The number of the last gift of the game server that the player has got. It repeats those above it.</summary>
    public long LastGrant;

    /// <summary>The same of what the fair has written to him, or -1 if it may be any of them.</summary>
    public long LastLetter = -1;

    /// <summary>The player's tag on that server; "" until a login has told it.</summary>
    public string GrantedTo = "";

    /// <summary>What <see cref="LastGrant"/> and <see cref="LastSaveDate"/> were at other servers where he has played, by his tags there.</summary>
    public Dictionary<string, long> GrantsElsewhere = [], SavesElsewhere = [];

    // No two of them may be alike, also in runs with the same seed.
    public void UpdateSyncValue() => syncValue = Random.Shared.Next(int.MinValue, int.MaxValue).ToString();
}
