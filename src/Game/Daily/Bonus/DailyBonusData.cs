namespace Hopreel.Game.Daily.Bonus;

/// <summary>Where the player is in the cycle of daily boxes.</summary>
public sealed partial class DailyBonusData : BaseData
{
    public int day;
    public int lastTime;

    /// <summary>The days of the absence that the player still gets a gift for.</summary>
    public int returnDays;

    /// <summary>When the player was last seen, and the spins that he must have made before an absence brings him another gift.</summary>
    public int lastSeen, spinsToReturn;

    /// <summary>Today's target: the day, the carrots played before it, and whether its gift was taken.</summary>
    public int targetDay, carrotsBefore;

    /// <inheritdoc cref="targetDay"/>
    public bool isTargetTaken;

    /// <summary>Gifts that were earned on earlier days and still wait to be taken.</summary>
    public int targetsKept;
}
