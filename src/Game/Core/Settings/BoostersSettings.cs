namespace Hopreel.Game.Core.Settings;

/// <summary>What boosters cost and from which level they are there: content/settings/BoosterSettings.json.</summary>
public sealed class BoostersSettings
{
    const int PriceOfUnlisted = 9999;

    public List<Item> items = [];

    public int GetBoosterPrice(BoosterType type) => items.Find(item => item.type == type)?.price ?? PriceOfUnlisted;

    public int GetBoosterMinMatch3Level(BoosterType type) => items.Find(item => item.type == type)?.minMatch3Level ?? 0;

    public sealed class Item
    {
        public BoosterType type;

        /// <summary>Coins for three.</summary>
        public int price;

        public int minMatch3Level;
    }
}
