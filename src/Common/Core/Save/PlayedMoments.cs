using System.Security.Cryptography;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// What was played on the way to a save, by which any two saves of a player tell whether one has gone on from the other, whatever clocks, lines and
/// servers did meanwhile. Say two computers have the same save, and he plays on at the second. That save has all moments of the first and more, so the
/// first goes on from it without a question. Had he played at the first, too, each would have some that the other lacks.
/// </summary>
public sealed class PlayedMoments
{
    /// <summary>Each run in which he plays brings one: who leaves a computer alone for longer may be asked.</summary>
    public const int MostStretches = 200;

    /// <summary>Nobody knows how many there were up to a copy of an earlier build: enough that they are not given up unasked.</summary>
    const int Unknown = 100;

    /// <summary>Each save that is read begins a stretch of its own: another computer may go on from the same.</summary>
    readonly string own = RandomNumberGenerator.GetHexString(12, lowercase: true);

    /// <summary>How many moments there were in each stretch of play, the latest last.</summary>
    public OrderedDictionary<string, int> Stretches = [];

    /// <summary>What the player had at the latest of them.</summary>
    public string Had = "";

    /// <summary>Notes another moment, if he has something else than at the last one.</summary>
    public void Note(string has)
    {
        if (has == Had) return;
        Had = has;
        Add();
    }

    /// <summary>Whether the other save has nothing that was not there on the way to this one.</summary>
    public bool HasAllOf(PlayedMoments other) => other.Stretches.Count == 0 || Stretches.GetValueOrDefault(other.Latest.Key) >= other.Latest.Value;

    /// <summary>Whether the other save is from a run that has led here, but ends earlier here: a power cut takes what was not on the disk yet.</summary>
    public bool LacksTheEndOf(PlayedMoments other) => other.Stretches.Count > 0 && Stretches.ContainsKey(other.Latest.Key) && !HasAllOf(other);

    /// <summary>How many there were that the other save knows nothing of.</summary>
    public long CountBeyond(PlayedMoments other) => Stretches.Sum(stretch => Math.Max(0, (long)stretch.Value - other.Stretches.GetValueOrDefault(stretch.Key)));

    /// <summary>The player has seen the other save, and does not want it: it does not come back by itself.</summary>
    public void GiveUp(PlayedMoments other)
    {
        Stretches = Join(other, this);
        Add();
    }

    /// <summary>Both have the same, though it has come to each by itself: what goes on from the other goes on from this one, too.</summary>
    public void BecomeOneWith(PlayedMoments other) => Stretches = Join(this, other);

    /// <summary>What was played up to a copy of an earlier build is a stretch by the name that it gave the copy.</summary>
    /// <param name="earlier">Those before all that is known here.</param>
    public void AddCopies(IEnumerable<string> earlier, IEnumerable<string> latest)
    {
        Stretches = Join(new() { Stretches = new(earlier.Distinct().Select(static copy => KeyValuePair.Create(copy, Unknown))) }, this);
        foreach (string copy in latest) Add(copy, Unknown);
    }

    KeyValuePair<string, int> Latest => Stretches.GetAt(Stretches.Count - 1);

    void Add() => Add(own, Stretches.GetValueOrDefault(own) + 1);

    void Add(string stretch, int moments)
    {
        Stretches.Remove(stretch);
        Stretches.Add(stretch, moments);
        while (Stretches.Count > MostStretches) Stretches.RemoveAt(0);
    }

    static OrderedDictionary<string, int> Join(PlayedMoments first, PlayedMoments last)
    {
        var joined = new OrderedDictionary<string, int>(first.Stretches);
        foreach (var (stretch, moments) in last.Stretches)
        {
            joined.Remove(stretch);
            joined.Add(stretch, Math.Max(moments, first.Stretches.GetValueOrDefault(stretch)));
        }
        return joined;
    }
}
