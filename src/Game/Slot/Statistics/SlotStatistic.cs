namespace Hopreel.Game.Slot.Statistics;

/// <summary>The spins of this run, for a line in the log that tells how the machine pays.</summary>
public sealed class SlotStatistic
{
    const int MostSpins = 10000;

    readonly Queue<StatisticData> statisticData = [];

    public void Add(StatisticData spin)
    {
        statisticData.Enqueue(spin);
        if (statisticData.Count > MostSpins) statisticData.Dequeue();
    }

    public void PrintStatistic(int carrots)
    {
        int bets = statisticData.Where(spin => !spin.IsFreeSpin).Sum(spin => spin.Bet);
        long won = statisticData.Sum(spin => (long)spin.WinCoins);
        App.Log.Info($"slot: {carrots} carrots; {statisticData.Count} spins for {bets} carrots have paid {won} coins");
    }
}

public readonly record struct StatisticData(int Bet, int WinCoins, bool IsFreeSpin);
