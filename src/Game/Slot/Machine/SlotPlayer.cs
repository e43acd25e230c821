namespace Hopreel.Game.Slot.Machine;

/// <summary>What the slot machine needs to know about the player.</summary>
public sealed class SlotPlayer
{
    public int Carrots => GameController.Instance.getCarrots();

    /// <summary>Coins that the player has received from the last spin. Set to 0 when a spin starts.</summary>
    public int WinCoins { get; set; }

    /// <summary>Carrots that the player has received from the last spin. Set to 0 when a spin starts.</summary>
    public int WinCarrots { get; set; }

    public SlotLevel Level { get; } = new();

    /// <summary>Adds carrots, or removes them if the number is negative, and saves.</summary>
    public void AddCarrots(int count) => GameController.Instance.AddRewardCarrots(count, ignoreSave: false);
}
