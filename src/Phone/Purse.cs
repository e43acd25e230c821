namespace Hopreel.Phone;

/// <summary>The player's purse as he looks into it.</summary>
/// <param name="Left">What he can pay.</param>
public sealed record Purse(decimal Left, PocketMoney Comes)
{
    /// <summary>How many days must bring something until he can pay it; 0 when he can.</summary>
    public int DaysUntil(decimal price) => price <= Left ? 0 : Comes.aDay > 0 ? (int)Math.Ceiling((price - Left) / Comes.aDay) : int.MaxValue;
}
