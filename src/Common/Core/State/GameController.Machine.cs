namespace Hopreel.Common.Core.State;

/// <summary>What others ask of the machine.</summary>
public sealed partial class GameController
{
    /// <summary>What the player has gathered towards all his levels. The machine brings it.</summary>
    public static readonly Brought<Func<long>> LevelPoints = new(without: () => 0);

    /// <summary>Spins that he has paid for since the game was started.</summary>
    public int SpinsOfVisit => Session.spin;

    /// <summary>So many spins have won coins since one did not, or the other way round.</summary>
    public (int Won, int Lost) SpinsInRow => (Session.sschainWin, Session.sschainLost);

    static SSlotMachine Session => StorageController.Part<SlotsDataCurrentSession>().slotMachine;
}
