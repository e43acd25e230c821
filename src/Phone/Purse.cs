namespace Hopreel.Phone;

/// <summary>The player's pocket money at one moment.</summary>
/// <param name="Balance">The amount that the player can spend now.</param>
/// <param name="PocketMoney">How much pocket money the player gets every day, and the largest amount that the purse can hold.</param>
public sealed record Purse(decimal Balance, PocketMoney PocketMoney)
{
    /// <summary>
    /// Returns the number of days until the player can pay this price. 0: now; int.MaxValue: never. The purse must be able to hold the price.
    /// </summary>
    public int DaysUntil(decimal price) =>
        price <= Balance ? 0
        : PocketMoney.aDay > 0 ? (int)Math.Ceiling((price - Balance) / PocketMoney.aDay)
        : int.MaxValue;
}
