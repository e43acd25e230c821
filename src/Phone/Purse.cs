namespace Hopreel.Phone;

/// <summary>The player's pocket money at one moment.</summary>
/// <param name="Left">The amount that the player can spend now.</param>
/// <param name="Comes">The rules by which more is added.</param>
public sealed record Purse(decimal Left, PocketMoney Comes)
{
    /// <summary>Returns the number of days until the player can pay this price. 0: now; int.MaxValue: never.</summary>
    public int DaysUntil(decimal price) => price <= Left ? 0 : Comes.aDay > 0 ? (int)Math.Ceiling((price - Left) / Comes.aDay) : int.MaxValue;
}
