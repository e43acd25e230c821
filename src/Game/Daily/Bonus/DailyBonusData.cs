namespace Hopreel.Game.Daily.Bonus;

/// <summary>
/// The part of the save for daily boxes, return gifts and gifts for played carrots.
/// Days are stored as their midnight by the player's clock, in seconds since 1970.
/// </summary>
public sealed partial class DailyBonusData : BaseData
{
    /// <summary>The day of the cycle whose box comes next, from 1.</summary>
    public int day;

    /// <summary>The day on which the last box was opened; 0 if there was none.</summary>
    public int lastTime;

    /// <summary>Days of the absence for which the player can still pick a return gift. 0 if there is none.</summary>
    public int returnDays;

    /// <summary>
    /// When the game last ran, in seconds since 1970, and how many spins the player must have made in total before an absence brings another gift.
    /// </summary>
    public int lastSeen,
        spinsToReturn;

    /// <summary>For today's gift for played carrots: the day, how many carrots were played before it, and whether the gift was taken.</summary>
    public int targetDay,
        carrotsBefore;

    /// <inheritdoc cref="targetDay"/>
    public bool isTargetTaken;

    /// <summary>How many gifts for played carrots were earned on earlier days and not taken yet.</summary>
    public int targetsKept;
}
