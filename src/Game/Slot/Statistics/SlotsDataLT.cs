using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>The slot machine's part of the save: totals, level points, the chosen machine, its bet and its free spins.</summary>
public sealed class SlotsDataLT : SlotsData
{
    public int freeSpins,
        selectedLines = int.MaxValue,
        lineBet = 1;

    /// <summary>
    /// The player's local date on which the game last checked whether the bet is too high for their carrots, stored as the Unix time of 00:00 UTC on that
    /// date.
    /// </summary>
    public int day;

    /// <summary>Name of the chosen machine; empty for the default machine.</summary>
    public string machine = "";

    /// <summary>Free spins and bets of the other machines that the player has played, by the machines' names.</summary>
    public Dictionary<string, SavedBet> left = [];

    /// <summary>All level points of the player.</summary>
    public float levelPoints;

    /// <summary>All coins from line rewards, including those of mini-games.</summary>
    public int lineCoins;

    public struct SavedBet
    {
        public int freeSpins,
            lines,
            lineBet,
            day;
    }

    public override void Apply()
    {
        base.Apply();
        // Corrects a number that does not fit the level, because the save may be damaged, or not written by this game. With too few points, the player
        // would stay on their level for long. With infinite points, the next spin would bring endlessly many levels.
        float needed = Math.Min(SlotLevel.PointsFor(StorageController.Progress.Level), float.MaxValue);
        if (levelPoints < needed || !float.IsFinite(levelPoints))
            levelPoints = needed;
    }
}
