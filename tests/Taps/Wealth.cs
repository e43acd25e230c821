namespace Hopreel.Tests.Taps;

/// <summary>What a player has or has been promised, according to a save. After a restart, the player must have as much.</summary>
sealed class Wealth
{
    readonly Dictionary<Goods, long> counts = [];
    readonly int purchases;

    public Wealth()
        : this(StorageController.Instance.data) { }

    /// <param name="hasStarted">
    /// Whether the game has just started and handed over all that was promised before. Promises in its save are then new, such as the gifts of a
    /// season that has ended meanwhile, and are not counted.
    /// </param>
    public Wealth(SaveUserData save, bool hasStarted = false)
    {
        purchases = save.Part<IAPData>().transactions.Count;
        foreach (var goods in Goods.All)
            if (goods.Currency is { } type)
                counts[goods] = save.progressData.GetCurrency(type);
        foreach (var type in Enum.GetValues<BoosterType>())
            if (Goods.Find(type.FileName()) is { IsTimed: false } goods)
                counts[goods] = save.progressData.GetBooster(type);
        if (hasStarted)
            return;
        // Rewards kept for a window are not handed over at the start.
        foreach (var reward in save.progressData.PendingRewards)
            if (reward is { Goods: { } goods, KeptFor: "" } && counts.ContainsKey(goods))
                counts[goods] += reward.AmountLeft;
    }

    /// <summary>Whether the player has the same as before. Always true after a new purchase, because its goods are handed over at the start.</summary>
    public bool Follows(Wealth before) =>
        purchases > before.purchases
        || counts.Keys.Union(before.counts.Keys).All(goods => counts.GetValueOrDefault(goods) == before.counts.GetValueOrDefault(goods));

    public override string ToString() => string.Join(", ", counts.Where(kind => kind.Value != 0).Select(kind => $"{kind.Value} {kind.Key.Name}"));
}
