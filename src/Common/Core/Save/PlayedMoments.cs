using System.Security.Cryptography;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The history of a save, measured in moments. A moment is a change in what the player has, such as after a spin or a purchase. The histories of two saves
/// show whether one save is a continuation of the other, even if a clock was changed, or a connection, a server or the power failed in between.
/// <para>Example: two computers have the same save, and the player continues on the second one. The save there then has all moments of the first one and
/// more, so it can replace the first one. If the player had also played on the first computer, each save would have moments that the other one lacks.</para>
/// </summary>
public sealed class PlayedMoments : IJsonOnDeserialized
{
    /// <summary>If the player would lose more moments than this by continuing with another save, the game asks them first.</summary>
    public const int MaxLostWithoutAsking = 30;

    /// <summary>
    /// The maximum number of stretches of play in a history. Each run in which the player plays adds a stretch. If the player has used another computer for
    /// more runs than this and comes back, they are asked which save to keep, as if both had been played. This number is enough for a year with almost three
    /// runs a day. A longer history would make the game save more slowly.
    /// </summary>
    public const int MaxStretches = 1000;

    /// <summary>The maximum number of stretches in earlier builds. A history with at least this many may lack its oldest ones.</summary>
    const int MaxStretchesInEarlierBuilds = 200;

    /// <summary>
    /// The name of the stretch to which new moments are added. Each loaded save gets a new name, because another computer may continue from the same save.
    /// </summary>
    readonly string currentStretch = NewStretchName();

    /// <summary>The number of moments in each stretch of play, the latest stretch last. A new stretch begins whenever a save is loaded.</summary>
    public OrderedDictionary<string, int> Stretches = [];

    /// <summary>
    /// The number of moments in each stretch of play that only the saves replaced by this one have. A computer that still has such a save continues from this
    /// one.
    /// </summary>
    public OrderedDictionary<string, int> Left = [];

    /// <summary>What the player had at the latest moment, as a text to compare.</summary>
    public string Had = "";

    /// <summary>Adds a moment to the history, unless the player still has the same as at the latest moment.</summary>
    public void CountIfChanged(string has)
    {
        if (has == Had)
            return;
        Had = has;
        AddStretch(Stretches, currentStretch, Stretches.GetValueOrDefault(currentStretch) + 1);
    }

    /// <summary>Whether this history contains all moments of the other one. Those in <see cref="Left"/> count too.</summary>
    public bool HasAllOf(PlayedMoments other) => other.CountMissingIn(this) == 0;

    /// <summary>Returns how many moments of this history the other history lacks.</summary>
    public long CountMissingIn(PlayedMoments other) => StretchesSince(other).Sum(stretch => Math.Max(0, (long)stretch.Value - other.CountOf(stretch.Key)));

    /// <summary>Records that the player continues with this save and gives up the other one.</summary>
    /// <param name="isChosen">
    /// Whether the player was asked and has chosen this save. The choice is recorded as a long stretch of play. So if the player continues with the other
    /// save after all, on another computer, that save cannot replace this one without a question.
    /// </param>
    public void TakePlaceOf(PlayedMoments other, bool isChosen)
    {
        // Inserts the choice where the two saves diverged, not at the end. Comparisons start at the end and stop at the first common stretch. So a save that
        // was continued from this one before the choice does not seem to lack anything.
        if (isChosen)
            Stretches.Insert(Stretches.Count - StretchesMissingIn(other).Count(), NewStretchName(), MaxLostWithoutAsking + 1);
        foreach (var (stretch, moments) in other.Left.Concat(other.Stretches))
            if (moments > CountOf(stretch))
                AddStretch(Left, stretch, moments);
    }

    /// <summary>Adds a stretch at the end, or moves it there if the list has it already. Removes the oldest stretches if there are too many.</summary>
    static void AddStretch(OrderedDictionary<string, int> stretches, string stretch, int moments)
    {
        stretches.Remove(stretch);
        stretches.Add(stretch, moments);
        while (stretches.Count > MaxStretches)
            stretches.RemoveAt(0);
    }

    // Applies the limit again, because the save may come from an untrusted game server.
    void IJsonOnDeserialized.OnDeserialized() => (Stretches, Left) = (new(Stretches.TakeLast(MaxStretches)), new(Left.TakeLast(MaxStretches)));

    int CountOf(string stretch) => Math.Max(Stretches.GetValueOrDefault(stretch), Left.GetValueOrDefault(stretch));

    // Returns the latest stretches of which the other history lacks moments, the latest first.
    IEnumerable<KeyValuePair<string, int>> StretchesMissingIn(PlayedMoments other) =>
        Stretches.Reverse().TakeWhile(stretch => stretch.Value > other.CountOf(stretch.Key));

    // Returns the stretches since the two saves diverged, the latest first. Stops at the first stretch that the other save continues, because it then
    // continues all earlier ones too. Does not stop at a stretch in the other one's Left: the player may have chosen this save after the other one left it.
    IEnumerable<KeyValuePair<string, int>> StretchesSince(PlayedMoments other)
    {
        var since = Stretches.Reverse().TakeWhile(stretch => stretch.Value > other.Stretches.GetValueOrDefault(stretch.Key)).ToList();
        // After many runs, the other history no longer lists all stretches. If it has none in common with this one, only its latest ones count.
        bool mayBeCut = Math.Max(other.Stretches.Count, other.Left.Count) >= MaxStretchesInEarlierBuilds;
        return mayBeCut && since.Count == Stretches.Count ? StretchesMissingIn(other) : since;
    }

    static string NewStretchName() => RandomNumberGenerator.GetHexString(12, lowercase: true);
}
