using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>The machine's statistics since the player began, his stake, and the free spins that he has left.</summary>
public sealed class SlotsDataLT : SlotsData
{
    public int freeSpins, selectedLines = int.MaxValue, lineBet = 1;

    /// <summary>The player's day on which the stake was last fitted to his carrots.</summary>
    public int day;

    /// <summary>The machine that he plays; "" for the usual one.</summary>
    public string machine = "";

    /// <summary>The same for the machines that he has left for another.</summary>
    public Dictionary<string, Left> left = [];

    /// <summary>What all spins together have brought towards levels; below 0 for a player from before there were any.</summary>
    public float levelPoints = -1;

    /// <summary>Coins won by three alike, in a game or at once.</summary>
    public int lineCoins;

    public struct Left
    {
        public int freeSpins, lines, lineBet, day;
    }

    public override void Apply()
    {
        base.Apply();
        if (levelPoints < 0 || !float.IsFinite(levelPoints)) StorageController.Instance!.SaveUnplayed(() => SlotLevel.CountEarlierSpins(this));
    }
}
