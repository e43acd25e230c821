using System.Security.Cryptography;
using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// What was played on the way to a save. By this any two saves of a player tell whether one has gone on from the other, whatever clocks, lines, servers
/// and power did meanwhile. Say two computers have the same save, and he plays on at the second: its save then has all moments of the first, and more, so
/// the first goes on from it. Had he played at the first, too, each would have some that the other lacks.
/// </summary>
public sealed class PlayedMoments : IJsonOnDeserialized
{
    /// <summary>Nobody gives up more of them than this without being asked.</summary>
    public const int Few = 30;

    /// <summary>Each run in which he plays brings one: who leaves a computer alone for longer may be asked.</summary>
    public const int MostStretches = 200;

    /// <summary>Each save that is read begins a stretch of its own, as another computer may go on from the same.</summary>
    readonly string own = NewName();

    /// <summary>How many moments there were in each stretch of play, the latest last.</summary>
    public OrderedDictionary<string, int> Stretches = [];

    /// <summary>The same of what he has left for this save. Whoever still has it goes on from here.</summary>
    public OrderedDictionary<string, int> Left = [];

    /// <summary>What he had at the latest moment.</summary>
    public string Had = "";

    /// <summary>Counts another one if he has something else than at the last.</summary>
    public void Note(string has)
    {
        if (has == Had) return;
        Had = has;
        Add(Stretches, own, Stretches.GetValueOrDefault(own) + 1);
    }

    /// <summary>Whether the other save has nothing that was not there on the way to this one.</summary>
    public bool HasAllOf(PlayedMoments other) => !other.Since(this).Any();

    /// <summary>How many there were since the two have parted.</summary>
    public long CountSince(PlayedMoments other) => Since(other).Sum(stretch => (long)stretch.Value - other.CountOf(stretch.Key));

    /// <summary>The player goes on with this save, and leaves the other.</summary>
    /// <param name="isChosen">By his own choice. That weighs as much as long play, so the other does not come back unasked if he plays on there.</param>
    public void Replace(PlayedMoments other, bool isChosen)
    {
        // It stands where the two have parted: who has gone on from here before he chose has missed nothing.
        if (isChosen) Stretches.Insert(Stretches.Count - Since(other).Count(), NewName(), Few + 1);
        foreach (var (stretch, moments) in other.Left.Concat(other.Stretches))
            if (moments > CountOf(stretch)) Add(Left, stretch, moments);
    }

    /// <summary>These are the latest from now on.</summary>
    public static void Add(OrderedDictionary<string, int> stretches, string stretch, int moments)
    {
        stretches.Remove(stretch);
        stretches.Add(stretch, moments);
        while (stretches.Count > MostStretches) stretches.RemoveAt(0);
    }

    // Another game server may say anything.
    void IJsonOnDeserialized.OnDeserialized() => (Stretches, Left) = (new(Stretches.TakeLast(MostStretches)), new(Left.TakeLast(MostStretches)));

    int CountOf(string stretch) => Math.Max(Stretches.GetValueOrDefault(stretch), Left.GetValueOrDefault(stretch));

    // The latest come first. Where the other has been, too, it has also been before.
    IEnumerable<KeyValuePair<string, int>> Since(PlayedMoments other) => Stretches.Reverse().TakeWhile(stretch => stretch.Value > other.CountOf(stretch.Key));

    static string NewName() => RandomNumberGenerator.GetHexString(12, lowercase: true);
}
