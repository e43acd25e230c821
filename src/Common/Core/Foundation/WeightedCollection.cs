namespace Hopreel.Common.Core.Foundation;

/// <summary>Draws random items by their weights, with <see cref="RandFuncs"/>. Gives null if there are no items.</summary>
public class WeightedCollection<T>
    where T : class, IWeightObject
{
    float[] weights = [];

    public List<T> Collection { get; set; } = [];

    /// <summary>Draws an item. Takes two draws and uses the second: the first is only there because the number of draws is part of the rules.</summary>
    public T? GetRandomWeightedItem()
    {
        GetRandomWeightedItem(out _);
        return GetRandomWeightedItem(out _);
    }

    /// <summary>Draws an item and returns its index too, −1 if there is none. Takes one draw.</summary>
    public T? GetRandomWeightedItem(out int index)
    {
        if (weights.Length != Collection.Count)
            weights = [.. Collection.Select(item => item.Weight)];
        index = RandFuncs.Sample(weights);
        return index < 0 ? null : Collection[index];
    }
}
