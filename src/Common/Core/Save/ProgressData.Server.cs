using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// What the save remembers of the game server, which has the latest copy of it. So a game that was only left goes on from elsewhere without a question.
/// Say two computers have copy 7, and the player goes on at the second, which sends 8 and 9. In the first there is still what counted in 7
/// (<see cref="SavedAs"/>, <see cref="SavedIn"/>), and 9 has come from 7 (<see cref="EarlierCopies"/>): nothing is lost if the first takes 9. Had he played
/// there, too, something else would count in it, and he would be asked.
/// </summary>
partial class ProgressData
{
    /// <summary>Each login after he has played brings one, or two if he has played elsewhere: who leaves a computer alone for longer is asked.</summary>
    const int MostEarlierCopies = 200;

    /// <summary>Another one after each comparison with the copy there, so that what two computers save from then on is not called alike.</summary>
    public string syncValue = "";

    /// <summary>The server's date of the copy that this save goes on from; −1 before the first.</summary>
    public long LastSaveDate = -1;

    /// <summary>The date of the last copy that the player has given up for this game; 0 if he never had to.</summary>
    public long ChosenOver;

    /// <summary>How often the player was given something, or has chosen something for himself. It only grows, and counts like levels and coins.</summary>
    public int Deeds;

    /// <summary>What counted in this save when the copy was the same; "" if it never was. As long as it counts as much, nothing was played here since.</summary>
    public string SavedAs = "";

    /// <summary>The name of the first copy in which just that counted. A game that is left on sends more of them, all with the same in them.</summary>
    public string SavedIn = "";

    /// <summary>
    /// What <see cref="SavedIn"/> was at earlier logins, the latest last: a game that has stayed as it was in one of them has gone on here. A copy that
    /// came from elsewhere has a second name, by which its computer knows it though no answer has said that the server has it.
    /// </summary>
    [JsonPropertyName("EarlierSyncValues")] public List<string> EarlierCopies = [];

    /// <summary>The number of the last gift of the game server that the player has got. It repeats those above it.</summary>
    public long LastGrant;

    /// <summary>The same of what the fair has written to him, or -1 if it may be any of them.</summary>
    public long LastLetter = -1;

    /// <summary>The player's tag on that server; "" until a login has told it.</summary>
    public string GrantedTo = "";

    /// <summary>What <see cref="LastGrant"/> and <see cref="LastSaveDate"/> were at other servers where he has played, by his tags there.</summary>
    public Dictionary<string, long> GrantsElsewhere = [], SavesElsewhere = [];

    /// <summary>The same of <see cref="SavedAs"/> and <see cref="SavedIn"/>.</summary>
    public Dictionary<string, string[]> CopiesElsewhere = [];

    /// <summary>Notes that the save is the same as the copy of that date.</summary>
    /// <param name="counts">What counts in that copy.</param>
    public void NoteSaved(long date, string counts)
    {
        LastSaveDate = date;
        // Servers that begin anew may give a date again, so it is not enough for a name.
        if (SavedAs != counts) (SavedAs, SavedIn) = (counts, $"{syncValue} {date}");
    }

    /// <summary>After each comparison with the copy: what is saved from now on is no other computer's, though it has gone on from the same.</summary>
    public void UpdateSyncValue()
    {
        EarlierCopies = [.. EarlierCopies.Union([SavedIn]).TakeLast(MostEarlierCopies)];
        // No two of them may be alike, also in runs with the same seed.
        syncValue = Random.Shared.Next(int.MinValue, int.MaxValue).ToString();
    }
}
