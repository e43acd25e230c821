namespace Hopreel.Common.Core.Foundation;

/// <summary>Draws items by their weights from the game's own random stream. Without items it gives none.</summary>
public class WeightedCollection<T> where T : class, IWeightObject
{
    float[] weights = [];

    public List<T> Collection { get; set; } = [];

    /// <summary>Takes two draws and gives the item of the second. The first counts for nothing but the stream's order.</summary>
    public T? GetRandomWeightedItem()
    {
        GetRandomWeightedItem(out _);
        return GetRandomWeightedItem(out _);
    }

    /// <summary>Takes one draw.</summary>
    public T? GetRandomWeightedItem(out int index)
    {
        if (weights.Length != Collection.Count) weights = [.. Collection.Select(item => item.Weight)];
        index = RandFuncs.Sample(weights);
        return index < 0 ? null : Collection[index];
    }
}
