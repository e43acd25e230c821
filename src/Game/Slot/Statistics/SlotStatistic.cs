namespace Hopreel.Game.Slot.Statistics;

/// <summary>
/// Remembers the latest spins of this slot machine, and logs how many carrots they have cost and how many coins they have paid, without line rewards.
/// </summary>
public sealed class SlotStatistic
{
    const int MaxSpins = 10000;

    readonly Queue<StatisticData> statisticData = [];

    public void Add(StatisticData spin)
    {
        statisticData.Enqueue(spin);
        if (statisticData.Count > MaxSpins)
            statisticData.Dequeue();
    }

    public void PrintStatistic(int carrots)
    {
        int bets = statisticData.Where(spin => !spin.IsFreeSpin).Sum(spin => spin.Bet);
        long won = statisticData.Sum(spin => (long)spin.WinCoins);
        App.Log.Info($"slot machine: {carrots} carrots left; the last {statisticData.Count} spins cost {bets} carrots and paid {won} coins");
    }
}

public readonly record struct StatisticData(int Bet, int WinCoins, bool IsFreeSpin);
