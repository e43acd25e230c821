using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>The player's level, which unlocks features of the game. Each spin brings points for the next level, a winning spin more than others.</summary>
public sealed class SlotLevel
{
    /// <summary>Levels beyond the last one in the settings repeat the rewards of this many last levels.</summary>
    const int RepeatedLevels = 5;

    static SlotMachineSettings Settings => SlotMachineSettings.Default;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    public int Level => StorageController.Progress.Level;

    /// <summary>How much of the way to the next level is done, from 0 to 1.</summary>
    public float Progress => (Data.levelPoints - PointsFor(Level)) / (PointsFor(Level + 1) - PointsFor(Level));

    /// <summary>
    /// Pending rewards for the levels that the last spins have reached. The player receives
    /// them when the new level is shown or when they leave the machine, which empties the list.
    /// </summary>
    public List<PendingReward> Rewards { get; } = [];

    /// <summary>The first level that <see cref="Rewards"/> belong to. A spin with a high bet may bring several levels at once.</summary>
    public int FirstNewLevel { get; private set; }

    public static GiftPack RewardOf(int level)
    {
        var rewards = ResourceManager.GetSettings<List<GiftPack>>("LevelRewards");
        int at = level - 2,
            repeated = Math.Min(RepeatedLevels, rewards.Count);
        if (at >= rewards.Count && repeated > 0)
            at = rewards.Count - repeated + (at - rewards.Count) % repeated;
        return rewards.ElementAtOrDefault(at) ?? new();
    }

    /// <summary>
    /// Adds the level points for a spin. Called as soon as the spin is decided, so that the same save contains the points and the result of the spin.
    /// </summary>
    /// <param name="totalBet">Total bet in carrots. One spin for five carrots brings as many points as five spins for one carrot.</param>
    public void AddLevelProgress(bool hasWon, int totalBet = 1)
    {
        Data.levelPoints += totalBet * (hasWon ? Settings.winSpinLevelProgress : Settings.loseSpinLevelProgress);
        while (Data.levelPoints >= PointsFor(Level + 1))
        {
            SetLevel(Level + 1);
            if (Rewards.Count == 0)
                FirstNewLevel = Level;
            var rewards = RewardOf(Level).RecordAsPending("Level");
            MachineStatistics.Instance.OnAddCarrotsLevel(rewards.Where(reward => reward.Goods == Goods.Carrots).Sum(reward => reward.AmountLeft));
            Rewards.AddRange(rewards);
            Rewards.Add(GameController.Instance.AddPendingReward(Goods.Of(SoftCurrencyType.Stars), 1));
            GameController.Instance.InvokeLevelReached(Level);
        }
    }

    /// <summary>Changes a save to that of a player who has just reached a level, with everything unlocked that opens there. For testing.</summary>
    public static void SetLevelInSave(int level, SaveUserData save)
    {
        var progress = save.progressData;
        (progress.Level, progress.HighestLevel) = (level, level);
        (progress.Openings, progress.HeldBack) = ([.. GameController.Instance.GameSettings.OpeningLevels], []);
        save.Part<SlotsDataLT>().levelPoints = PointsFor(level);
    }

    static void SetLevel(int level)
    {
        var progress = StorageController.Progress;
        (progress.Level, progress.HighestLevel) = (level, Math.Max(level, progress.HighestLevel));
    }

    /// <summary>Returns how many points a player needs in total for a level. Each level needs more than the one before it.</summary>
    public static float PointsFor(int level)
    {
        // Limits the settings, because with wrong ones there could be no more levels, or endlessly many at once, which would hang the game.
        float need = Math.Max(Settings.firstLevelNeed, 1),
            growth = Math.Max(Settings.levelGrowth, 1.001f);
        return need * (MathF.Pow(growth, level - 1) - 1) / (growth - 1);
    }
}
