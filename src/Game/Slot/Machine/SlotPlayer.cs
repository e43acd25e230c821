namespace Hopreel.Game.Slot.Machine;

/// <summary>The player as the machine sees him.</summary>
public sealed class SlotPlayer
{
    public int Carrots => GameController.Instance!.getCarrots();

    /// <summary>Coins won by the last spin: 0 as it starts, the sum as they are given.</summary>
    public int WinCoins { get; set; }

    /// <summary>Carrots, likewise.</summary>
    public int WinCarrots { get; set; }

    public SlotLevel Level { get; } = new();

    /// <summary>Gives carrots, or takes them when negative, and saves.</summary>
    public void AddCarrots(int count) => GameController.Instance!.AddRewardCarrots(count, ignoreSave: false);
}
