namespace Hopreel.Tests.Taps;

/// <summary>What the player has and what was promised to him, as a save says: with it he comes back.</summary>
sealed class Wealth
{
    readonly Dictionary<Goods, long> counts = [];
    readonly int purchases;

    public Wealth() : this(StorageController.Instance!.data) { }

    /// <param name="hasCome">Without what was promised: the game has just begun and given all that, so this is new, such as the gifts of a season that has ended meanwhile.</param>
    public Wealth(SaveUserData save, bool hasCome = false)
    {
        purchases = save.Part<IAPData>().transactions.Count;
        foreach (var goods in Goods.All)
            if (goods.Currency is { } type) counts[goods] = save.progressData.GetCurrency(type);
        foreach (var type in Enum.GetValues<BoosterType>())
            if (Goods.Find(type.FileName()) is { Lasts: false } goods) counts[goods] = save.progressData.GetBooster(type);
        if (hasCome) return;
        // What a window hands over comes with no start.
        foreach (var reward in save.progressData.PendingRewards)
            if (reward is { Goods: { } goods, KeptFor: "" } && counts.ContainsKey(goods)) counts[goods] += reward.Left;
    }

    /// <summary>Whether he has come back with as much. What was paid for comes with the start.</summary>
    public bool Follows(Wealth before) => purchases > before.purchases
        || counts.Keys.Union(before.counts.Keys).All(goods => counts.GetValueOrDefault(goods) == before.counts.GetValueOrDefault(goods));

    public override string ToString() => string.Join(", ", counts.Where(kind => kind.Value != 0).Select(kind => $"{kind.Value} {kind.Key.Name}"));
}
