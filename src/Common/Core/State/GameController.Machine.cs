namespace Hopreel.Common.Core.State;

/// <summary>What others ask of the machine. It says here how it knows.</summary>
public sealed partial class GameController
{
    /// <summary>What the player has gathered towards all his levels.</summary>
    public Func<long> LevelPoints { get; set; } = () => 0;

    /// <summary>Spins that he has paid for since the game was started.</summary>
    public Func<int> SpinsOfVisit { get; set; } = () => 0;

    /// <summary>So many spins have won coins since one did not, or the other way round.</summary>
    public Func<(int Won, int Lost)> SpinsInRow { get; set; } = () => default;
}
