using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>What the save remembers of the game servers where the player has been.</summary>
partial class ProgressData
{
    /// <summary>Changes whenever the save was compared with the server's copy.</summary>
    public string syncValue = "";

    /// <summary>The server's date of the copy that this save goes on from; −1 before the first.</summary>
    public long LastSaveDate = -1;

    /// <summary>The date of the last copy that the player has given up for this game; 0 if he never had to.</summary>
    public long ChosenOver;

    /// <summary>By which two saves tell whether one goes on from the other.</summary>
    public PlayedMoments Moments = new();

    /// <summary>
    /// What earlier builds have in place of the moments: the names of the latest copy and of those before. Such a one may still run on another computer
    /// of his, and looks whether its copy is among them.
    /// </summary>
    public string SavedIn = "";
    [JsonPropertyName("EarlierSyncValues")] public List<string> EarlierCopies = [];

    /// <summary>What he had in the latest copy. Only earlier builds note it.</summary>
    public string SavedAs = "";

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

    /// <summary>Notes that the save is the same as the copy of that date.</summary>
    public void NoteSaved(long date) => (LastSaveDate, SavedIn) = (date, $"{syncValue} {date}");

    public void UpdateSyncValue()
    {
        EarlierCopies = [.. EarlierCopies.Union([SavedIn]).TakeLast(PlayedMoments.MostStretches)];
        // No two of them may be alike, also in runs with the same seed.
        syncValue = Random.Shared.Next(int.MinValue, int.MaxValue).ToString();
    }
}
