namespace Hopreel.Phone;

/// <summary>The player's purse as he looks into it.</summary>
/// <param name="Left">What he can pay.</param>
public sealed record Purse(decimal Left, PocketMoney Comes);
