using System.Security.Cryptography;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// What was played on the way to a save. By this any two saves of a player tell whether one has gone on from the other, whatever clocks, lines, servers
/// and power did meanwhile. Say two computers have the same save, and he plays on at the second: its save then has all moments of the first, and more, so
/// the first goes on from it. Had he played at the first, too, each would have some that the other lacks.
/// </summary>
public sealed class PlayedMoments
{
    /// <summary>Nobody gives up more of them than this without being asked.</summary>
    public const int Few = 30;

    /// <summary>Each run in which he plays brings one: who leaves a computer alone for longer may be asked.</summary>
    public const int MostStretches = 200;

    /// <summary>Each save that is read begins a stretch of its own, as another computer may go on from the same.</summary>
    readonly string own = NewName();

    /// <summary>How many moments there were in each stretch of play, the latest last. What he has not gone on with stands before all else.</summary>
    public OrderedDictionary<string, int> Stretches = [];

    /// <summary>What he had at the latest moment.</summary>
    public string Had = "";

    /// <summary>Counts another one if he has something else than at the last.</summary>
    public void Note(string has)
    {
        if (has == Had) return;
        Had = has;
        Append([new(own, Stretches.GetValueOrDefault(own) + 1)]);
    }

    /// <summary>Whether the other save has nothing that was not there on the way to this one.</summary>
    public bool HasAllOf(PlayedMoments other) => !other.Since(this).Any();

    /// <summary>How many there were since the two have parted.</summary>
    public long CountSince(PlayedMoments other) => Since(other).Sum(stretch => (long)stretch.Value - other.Stretches.GetValueOrDefault(stretch.Key));

    /// <summary>The player goes on with this save, and leaves the other: whoever still has that one can go on from here.</summary>
    public void Replace(PlayedMoments other) => Append([.. other.Stretches, .. Stretches]);

    /// <summary>The same, by his own choice. That weighs as much as long play, so the other does not come back unasked if he plays on there.</summary>
    public void GiveUp(PlayedMoments other)
    {
        // It stands where the two have parted: who has gone on from here before he chose has missed nothing.
        Stretches.Insert(Stretches.Count - Since(other).Count(), NewName(), Few + 1);
        Replace(other);
    }

    /// <summary>These are the latest from now on, whether they were known or not.</summary>
    public void Append(IEnumerable<KeyValuePair<string, int>> stretches)
    {
        foreach (var (stretch, moments) in stretches)
        {
            int known = Stretches.GetValueOrDefault(stretch);
            Stretches.Remove(stretch);
            Stretches.Add(stretch, Math.Max(moments, known));
        }
        while (Stretches.Count > MostStretches) Stretches.RemoveAt(0);
    }

    // The latest come first. Where the other has been, too, it has also been before.
    IEnumerable<KeyValuePair<string, int>> Since(PlayedMoments other) =>
        Stretches.Reverse().TakeWhile(stretch => stretch.Value > other.Stretches.GetValueOrDefault(stretch.Key));

    static string NewName() => RandomNumberGenerator.GetHexString(12, lowercase: true);
}
