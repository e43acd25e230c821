/*
 * Simulates visitors one after another and prints the spread of what they own. Live plays one day:
 * it takes the daily gifts, then spins as long as HasCarrot finds or buys a carrot. Spin hands
 * prizes and quest rewards to the Take overloads, which end in one method that changes the
 * balances. Each visitor has its own balances and progress, while settings and reels are shared.
 * Days must be played in order, because carrots, levels and quest steps carry over.
 */
using Hopreel.Game.Core.Content;
using Hopreel.Game.Core.State;
using Hopreel.Game.Gifts;
using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Rewards.Quests;
using Hopreel.Game.Rewards.Wheel;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench;

/// <summary>
/// Lets many players live at the fair for two weeks by the real settings, three visits a day with up to 60 spins each, and
/// prints what they have then. They take every gift. When carrots run low they turn the wheel, and buy some once that is cheaper. At the
/// last some play on until all is spent: coins must buy much, but not play without end. What money buys is told in spins too.
/// </summary>
static class Economy
{
    const int Players = 1000, Spenders = 50, Endless = 50000, Days = 14, Visits = 3, SpinsAVisit = 60, FewCarrots = 15;

    public static void Print()
    {
        using var host = new Host();
        var visitors = Enumerable.Range(0, Players).Select(_ => new Visitor()).ToArray();
        foreach (var visitor in visitors)
            for (int day = 0; day < Days; day++) visitor.Live(day);
        Console.WriteLine($"{Players:N0} players after {Days} days");
        Print("carrots", visitors.Select(visitor => visitor.Carrots));
        Print("coins", visitors.Select(visitor => visitor.Coins));
        Print("spins a day", visitors.Select(visitor => visitor.Spins / Days));
        Print("turns of the wheel", visitors.Select(visitor => visitor.Turns));
        Print("carrots bought", visitors.Select(visitor => visitor.Bought));
        Console.WriteLine($"  visits that end without a carrot     {visitors.Sum(visitor => visitor.Empty) / (double)(Players * Days * Visits):0.0 %}");
        // SpendAll changes the visitor, so these figures must come after the others. The first
        // call uses up what the players have, unless Endless stops it, and each later call then
        // measures the coins of one product. Print must go through its values just once, or the
        // coins would be spent twice.
        Print("spins that all they have pays for", visitors.Take(Spenders).Select(visitor => visitor.SpendAll()));
        foreach (var product in ResourceManager.GetSettings<StoreProductsData>().ProductsData)
            Print($"then, spins for $ {product.PriceUSD}", visitors.Take(Spenders).Select(visitor => visitor.SpendAll(product.CoinsReward)));
    }

    static void Print(string what, IEnumerable<int> values)
    {
        // Of 1,000 values, those at index 50, 950 and 500 are printed, of 50 values those at 2, 47
        // and 25. There must be at least one value.
        var sorted = values.Order().ToArray();
        Console.WriteLine($"  {what,-36} {sorted[sorted.Length / 20],7:N0} to {sorted[sorted.Length * 19 / 20]:N0}, the middle one {sorted[sorted.Length / 2]:N0}");
    }

    sealed class Visitor
    {
        static readonly SlotMachineSettings machine = SlotMachineSettings.Shipped;
        static readonly DailyQuestPresets quests = ResourceManager.GetSettings<DailyQuestPresets>();
        static readonly WheelSettings wheel = ResourceManager.GetSettings<WheelSettings>();
        static readonly ShopSettings shop = ResourceManager.GetSettings<ShopSettings>();
        static readonly ShopItem bunch = shop.items.First(item => item.pack.gifts[0].Goods == Goods.Carrots);
        static readonly ReelData[] reels = machine.CreateReels();

        readonly DdaController outcomes = new(reels);
        readonly WinController wins = new(machine, reels);
        float points;
        int level = 1, step, collected, turnsToday, keys;

        public int Coins { get; private set; } = ResourceManager.GetCurrencySettings().Find(SoftCurrencyType.Coins).startValue;
        public int Carrots { get; private set; } = ResourceManager.GetCurrencySettings().Find(SoftCurrencyType.Carrot).startValue;
        public int Spins { get; private set; }
        public int Turns { get; private set; }
        public int Bought { get; private set; }
        public int Empty { get; private set; }

        /// <param name="day">0 is a Monday.</param>
        public void Live(int day)
        {
            Take(GiftPack.Of($"RndDailyBonusDay{day % DailyBonusController.CircleSize + 1}"));
            Take(shop.freeItems[^1].pack);
            bool isWeekend = day % 7 >= 5;
            // Starts the quest anew on Monday and Saturday, when it changes between the weekday
            // and weekend presets. Symbols left over from the old quest are dropped.
            if (day % 7 is 0 or 5) (step, collected) = (0, 0);
            int before = Spins;
            turnsToday = 0;
            for (int visit = 0; visit < Visits; visit++)
            {
                // Checks the limit first, because HasCarrot may spend coins: after the 60th spin
                // nothing more is bought.
                for (int i = 0; i < SpinsAVisit && HasCarrot(); i++) Spin(isWeekend ? quests.weekend : quests.weekday);
                if (Carrots == 0) Empty++;
            }
            if (Spins - before >= DailyBonusController.TargetSpins) Take(GiftPack.Of("DailyTarget"));
        }

        /// <summary>
        /// Returns the number of spins made, at most Endless, which stops a player whose wins keep
        /// paying for more. The price of the wheel goes on from the turns of the last day.
        /// </summary>
        public int SpendAll(int moreCoins = 0)
        {
            Coins += moreCoins;
            int before = Spins;
            while (HasCarrot() && Spins - before < Endless) Spin(quests.weekday);
            return Spins - before;
        }

        bool HasCarrot()
        {
            // Goes on until the player has 15 carrots or can pay for neither the wheel nor a
            // bunch. A turn may bring no carrots and changes the price of the next, so each round
            // chooses again. At equal prices the bunch is bought.
            while (Carrots < FewCarrots && Coins >= Math.Min(wheel.PriceAfter(turnsToday), bunch.Price))
            {
                if (wheel.PriceAfter(turnsToday) < bunch.Price)
                {
                    Coins -= wheel.PriceAfter(turnsToday++);
                    Turns++;
                    Take(new GiftPack { gifts = wheel.rewards, draws = 1 });
                    continue;
                }
                Coins -= bunch.Price;
                Bought += bunch.pack.gifts[0].Count;
                Take(bunch.pack);
            }
            return Carrots > 0;
        }

        void Spin(DailyQuestPreset quest)
        {
            Carrots--;
            Spins++;
            wins.SearchWinSymbols(outcomes.ManulUpdateRNGAction());
            Coins += wins.GetWinCoins();
            foreach (var line in wins.linesController.Lines)
                if (line.win is { WinEvent: < Symbols.End and var symbol }) Take(new LinePrize(machine, symbol));

            points += wins.HasAnyWinn() ? machine.winSpinLevelProgress : machine.loseSpinLevelProgress;
            // Each level needs levelGrowth times the points of the one before: with 100 for the
            // first and a growth of 1.5, level 3 needs 225. Points left over count for the next
            // level, and one spin can bring several levels.
            for (; points >= machine.firstLevelNeed * MathF.Pow(machine.levelGrowth, level - 1); level++)
            {
                points -= machine.firstLevelNeed * MathF.Pow(machine.levelGrowth, level - 1);
                Coins += machine.levelUpCoins;
            }
            collected += wins.Count(quest.collects);
            // With goals of 20 and 30, 55 symbols fill both steps and leave 5.
            for (; step < quest.steps.Count && collected >= quest.steps[step].goal; step++)
            {
                collected -= quest.steps[step].goal;
                Take(quest.steps[step].reward);
            }
        }

        void Take(LinePrize prize) => Take(prize.Goods, prize.Amount);

        void Take(GiftPack pack)
        {
            foreach (var gift in pack.Draw()) Take(gift.Goods, gift.Count);
        }

        /// <summary>
        /// Goods other than coins, carrots and keys are ignored. The number of keys is never reset,
        /// so a chest opens whenever it reaches a multiple of Locks. The gifts of the chest come
        /// back through this method.
        /// </summary>
        void Take(Goods goods, int count)
        {
            if (goods == Goods.Coins) Coins += count;
            if (goods == Goods.Carrots) Carrots += count;
            if (goods == Goods.Of(SoftCurrencyType.Keys) && ++keys % UINotEnoughKeysWindow.Locks == 0) Take(GiftPack.Of("KeyChest"));
        }
    }
}
