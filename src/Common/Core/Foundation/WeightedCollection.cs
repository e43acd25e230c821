namespace Hopreel.Common.Core.Foundation;

/// <summary>Picks random items, with their weights as relative probabilities. Uses the numbers of <see cref="RandFuncs"/>.</summary>
public class WeightedCollection<T>
    where T : class, IWeightObject
{
    float[] weights = [];

    public List<T> Collection { get; set; } = [];

    /// <summary>
    /// Picks an item, or returns null if there are none. Picks twice and uses the second result, because the number of random numbers used is part of the
    /// game's rules.
    /// </summary>
    public T? GetRandomWeightedItem()
    {
        GetRandomWeightedItem(out _);
        return GetRandomWeightedItem(out _);
    }

    /// <summary>Picks an item with one random number, and also returns the item's index. If there are no items, returns null and the index −1.</summary>
    public T? GetRandomWeightedItem(out int index)
    {
        if (weights.Length != Collection.Count)
            weights = [.. Collection.Select(item => item.Weight)];
        index = RandFuncs.Sample(weights);
        return index < 0 ? null : Collection[index];
    }
}
