using Hopreel.Game.Gifts;

namespace Hopreel.Tests.Taps;

/// <summary>What the player has and what was promised to him, at one moment: with it he comes back.</summary>
sealed class Wealth
{
    readonly Dictionary<Goods, long> counts = Goods.All.Where(goods => goods.Currency != null).ToDictionary(goods => goods, goods => (long)GameHost.Game.GetCurrency(goods.Currency!.Value));
    readonly int purchases = StorageController.Part<IAPData>().transactions.Count;

    public Wealth()
    {
        foreach (var type in Enum.GetValues<BoosterType>())
            if (GameHost.Game.GetBoosterCount(type) is > 0 and var count) counts[Goods.Find(type.FileName())!] = count;
        foreach (var reward in StorageController.Progress.PendingRewards)
            if (reward.Goods is { Lasts: false } goods && goods != Goods.Hearts) counts[goods] = counts.GetValueOrDefault(goods) + reward.Left;
    }

    /// <summary>Whether he has come back with as much. What was paid for comes with the start.</summary>
    public bool Follows(Wealth before) => purchases > before.purchases
        || counts.Keys.Union(before.counts.Keys).All(goods => counts.GetValueOrDefault(goods) == before.counts.GetValueOrDefault(goods));

    public override string ToString() => string.Join(", ", counts.Where(kind => kind.Value != 0).Select(kind => $"{kind.Value} {kind.Key.Name}"));
}
