namespace Hopreel.Game.Daily.Bonus;

/// <summary>The part of the save for daily boxes, return gifts and gifts for betting carrots.</summary>
public sealed partial class DailyBonusData : BaseData
{
    /// <summary>
    /// The day of the seven-day cycle whose box comes next, if the player does not miss a day. 0 (before the first box) and 8 also mean day 1.
    /// </summary>
    public int day;

    /// <summary>
    /// The player's local date on which they opened the last box, stored as the Unix time of 00:00 UTC on that date. 0 if they have opened none.
    /// </summary>
    public int lastTime;

    /// <summary>Length in days of the absence for which the player can still pick a return gift. 0 if there is none.</summary>
    public int returnDays;

    /// <summary>The Unix time at which the game last ran.</summary>
    public int lastSeen;

    /// <summary>How many spins the player must have made in total before an absence brings another return gift.</summary>
    public int spinsToReturn;

    /// <summary>
    /// The player's local date that <see cref="carrotsBefore"/> and <see cref="isTargetTaken"/> belong to, stored as the Unix time of 00:00 UTC on that date.
    /// </summary>
    public int targetDay;

    /// <summary>How many carrots the player had bet in total when <see cref="targetDay"/> began.</summary>
    public int carrotsBefore;

    /// <summary>Whether the player has taken today's gift for betting carrots.</summary>
    public bool isTargetTaken;

    /// <summary>How many gifts for betting carrots the player has earned on earlier days and not taken yet.</summary>
    public int targetsKept;
}
