namespace Hopreel.Game.Slot.Machine;

/// <summary>What the slot machine needs to know about the player.</summary>
public sealed class SlotPlayer
{
    public int Carrots => GameController.Instance!.getCarrots();

    /// <summary>Coins received from the last spin. 0 when it starts, and increased as coins are given.</summary>
    public int WinCoins { get; set; }

    /// <summary>Carrots received from the last spin, counted in the same way.</summary>
    public int WinCarrots { get; set; }

    public SlotLevel Level { get; } = new();

    /// <summary>Adds carrots, or takes them if the number is negative, and saves.</summary>
    public void AddCarrots(int count) => GameController.Instance!.AddRewardCarrots(count, ignoreSave: false);
}
