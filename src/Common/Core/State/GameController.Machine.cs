namespace Hopreel.Common.Core.State;

/// <summary>Statistics of the slot machine, for other features.</summary>
public sealed partial class GameController
{
    /// <summary>Returns the total number of level points that the player has ever collected. Supplied by the slot machine's feature.</summary>
    public static readonly Supplied<Func<long>> TotalLevelPoints = new(fallback: () => 0);

    /// <summary>The number of spins that the player has paid for since the game was started.</summary>
    public int SpinsSinceStart => Session.spin;

    /// <summary>How many of the latest spins in a row have won coins, and how many have not. At least one of the two numbers is 0.</summary>
    public (int Won, int Lost) SpinsInRow => (Session.sschainWin, Session.sschainLost);

    static SSlotMachine Session => StorageController.Part<SlotsDataCurrentSession>().slotMachine;
}
