using System.Security.Cryptography;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The history of a save: how many moments were played up to it. A moment is a change in what the player has, such as after a spin or a purchase. Two
/// histories show whether one save is a continuation of the other, whatever happened to clocks, connections, servers and power in between.
/// <para>Example: two computers have the same save, and the player goes on at the second one. The save there then has all moments of the first one and
/// more, so it can replace the first one. If the player had also played at the first computer, each save would have moments that the other one lacks.</para>
/// </summary>
public sealed class PlayedMoments : IJsonOnDeserialized
{
    /// <summary>The player is asked before they would lose more moments than this by continuing with another save.</summary>
    public const int MaxLostWithoutAsking = 30;

    /// <summary>
    /// How many stretches of play are kept. Each run in which the player plays adds one. If the player has used another computer for more runs than this and
    /// comes back, they may be asked which save to keep.
    /// </summary>
    public const int MaxStretches = 200;

    /// <summary>
    /// The name of the stretch in which new moments are counted. It is new whenever a save is loaded, as another computer may continue from the same save.
    /// </summary>
    readonly string currentStretch = NewStretchName();

    /// <summary>The number of moments in each stretch of play, the latest stretch last. A new stretch begins whenever a save is loaded.</summary>
    public OrderedDictionary<string, int> Stretches = [];

    /// <summary>The same for saves that the player has given up for this one. A computer that still has such a save continues from this one.</summary>
    public OrderedDictionary<string, int> Left = [];

    /// <summary>What the player had at the latest moment, as a text to compare.</summary>
    public string Had = "";

    /// <summary>Counts another moment if what the player has is different from the latest moment.</summary>
    public void CountIfChanged(string has)
    {
        if (has == Had)
            return;
        Had = has;
        Add(Stretches, currentStretch, Stretches.GetValueOrDefault(currentStretch) + 1);
    }

    /// <summary>Whether this history contains all moments of the other one.</summary>
    public bool HasAllOf(PlayedMoments other) => !other.StretchesMissingIn(this).Any();

    /// <summary>Returns the number of moments in this history since the two saves diverged.</summary>
    public long CountMissingIn(PlayedMoments other) => StretchesMissingIn(other).Sum(stretch => (long)stretch.Value - other.CountOf(stretch.Key));

    /// <summary>Records that the player continues with this save and gives up the other one.</summary>
    /// <param name="isChosen">
    /// Whether the player has chosen this save. The choice counts as much as long play: if they continue with the other save after all, on another computer,
    /// that one does not replace this one without a question.
    /// </param>
    public void TakePlaceOf(PlayedMoments other, bool isChosen)
    {
        // The choice is inserted where the two saves diverged, not at the end. A save that was continued from this one before the choice then lacks nothing.
        if (isChosen)
            Stretches.Insert(Stretches.Count - StretchesMissingIn(other).Count(), NewStretchName(), MaxLostWithoutAsking + 1);
        foreach (var (stretch, moments) in other.Left.Concat(other.Stretches))
            if (moments > CountOf(stretch))
                Add(Left, stretch, moments);
    }

    /// <summary>Adds a stretch as the latest one, or moves it there, and drops the oldest ones if there are too many.</summary>
    public static void Add(OrderedDictionary<string, int> stretches, string stretch, int moments)
    {
        stretches.Remove(stretch);
        stretches.Add(stretch, moments);
        while (stretches.Count > MaxStretches)
            stretches.RemoveAt(0);
    }

    // The save may come from an untrusted game server, so the limit is applied again.
    void IJsonOnDeserialized.OnDeserialized() => (Stretches, Left) = (new(Stretches.TakeLast(MaxStretches)), new(Left.TakeLast(MaxStretches)));

    int CountOf(string stretch) => Math.Max(Stretches.GetValueOrDefault(stretch), Left.GetValueOrDefault(stretch));

    // Returns the stretches that the other history lacks, the latest first. Stops at the first one that both have: they then have all earlier ones in common.
    IEnumerable<KeyValuePair<string, int>> StretchesMissingIn(PlayedMoments other) =>
        Stretches.Reverse().TakeWhile(stretch => stretch.Value > other.CountOf(stretch.Key));

    static string NewStretchName() => RandomNumberGenerator.GetHexString(12, lowercase: true);
}
