using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>The player's level, which opens the fair's features. Every spin brings the next one nearer, a winning one more.</summary>
public sealed class SlotLevel
{
    /// <summary>Behind the last reward so many come again and again.</summary>
    const int Recurring = 5;

    static SlotMachineSettings Settings => SlotMachineSettings.Shipped;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    public int Level => StorageController.Progress.Level;

    /// <summary>How much of the way to the next level is done, from 0 to 1.</summary>
    public float Progress => (Data.levelPoints - PointsFor(Level)) / (PointsFor(Level + 1) - PointsFor(Level));

    /// <summary>What the levels gained by a spin bring. It is the player's already; let it fly when he has seen why.</summary>
    public List<PendingReward> Rewards { get; } = [];

    /// <summary>The first of the levels that these are for: a high stake may bring several at once.</summary>
    public int FirstGained { get; private set; }

    /// <summary>What the player gets for a level.</summary>
    public static GiftPack RewardOf(int level)
    {
        var rewards = ResourceManager.GetSettings<List<GiftPack>>("LevelRewards");
        int at = level - 2, recurring = Math.Min(Recurring, rewards.Count);
        if (at >= rewards.Count && recurring > 0) at = rewards.Count - recurring + (at - rewards.Count) % recurring;
        return rewards.ElementAtOrDefault(at) ?? new();
    }

    /// <summary>Counts a spin as soon as it is decided, so that it is saved with it.</summary>
    /// <param name="carrots">Staked on it: one for five is worth as much as five for one.</param>
    public void AddLevelProgress(bool hasWon, int carrots = 1)
    {
        Data.levelPoints += carrots * (hasWon ? Settings.winSpinLevelProgress : Settings.loseSpinLevelProgress);
        while (Data.levelPoints >= PointsFor(Level + 1))
        {
            SetLevel(Level + 1);
            if (Rewards.Count == 0) FirstGained = Level;
            AnalyticsController.Track(new SetLevel());
            var rewards = RewardOf(Level).Owe();
            MachineStatistics.Instance!.OnAddCarrotsLevel(rewards.Where(reward => reward.Goods == Goods.Carrots).Sum(reward => reward.Left));
            Rewards.AddRange(rewards);
            Rewards.Add(GameController.Instance!.Owe(Goods.Of(SoftCurrencyType.Stars), 1));
            GameController.Instance.InvokeLevelReached(Level);
        }
    }

    /// <summary>Players from before there were levels begin at the one that their spins have earned.</summary>
    internal static void CountEarlierSpins(SlotsDataLT data)
    {
        var progress = StorageController.Progress;
        data.levelPoints = progress.Spin * (Settings.winSpinLevelProgress + Settings.loseSpinLevelProgress) / 2;
        while (data.levelPoints >= PointsFor(progress.Level + 1)) SetLevel(progress.Level + 1);
    }

    /// <summary>Makes a save one of who has just come to a level, with all that is open there. For those who try the game.</summary>
    public static void ComeTo(int level, SaveUserData save)
    {
        var progress = save.progressData;
        (progress.Level, progress.HighestLevel) = (level, level);
        (progress.Openings, progress.HeldBack) = ([.. GameController.Instance!.GameSettings.Openings], []);
        save.Part<SlotsDataLT>().levelPoints = PointsFor(level);
    }

    static void SetLevel(int level)
    {
        var progress = StorageController.Progress;
        (progress.Level, progress.HighestLevel) = (level, Math.Max(level, progress.HighestLevel));
    }

    /// <summary>What all spins together must have brought for a level. Each needs more than the one before it.</summary>
    public static float PointsFor(int level)
    {
        // Settings by which a level needs no more than the one before it, or nothing, would bring none, or levels without end.
        float need = Math.Max(Settings.firstLevelNeed, 1), growth = Math.Max(Settings.levelGrowth, 1.001f);
        return need * (MathF.Pow(growth, level - 1) - 1) / (growth - 1);
    }
}
