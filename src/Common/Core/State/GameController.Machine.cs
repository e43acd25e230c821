namespace Hopreel.Common.Core.State;

/// <summary>Figures of the slot machine, for other features.</summary>
public sealed partial class GameController
{
    /// <summary>Returns all points that the player has ever collected towards levels. Supplied by the slot machine's feature.</summary>
    public static readonly Supplied<Func<long>> TotalLevelPoints = new(fallback: () => 0);

    /// <summary>The number of spins that the player has paid for since the game was started.</summary>
    public int SpinsSinceStart => Session.spin;

    /// <summary>The current series of spins that have won coins, or of spins that have not. At least one of the two numbers is 0.</summary>
    public (int Won, int Lost) SpinsInRow => (Session.sschainWin, Session.sschainLost);

    static SSlotMachine Session => StorageController.Part<SlotsDataCurrentSession>().slotMachine;
}
