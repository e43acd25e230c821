namespace Hopreel.Phone;

/// <summary>How much pocket money players get for <see cref="FairStore"/>. All amounts are in dollars, or the same number of euros.</summary>
public sealed class PocketMoney
{
    /// <summary>The amount that a new player starts with.</summary>
    public decimal first;

    /// <summary>The amount that is added every day.</summary>
    public decimal aDay;

    /// <summary>The largest amount that the purse can hold. The store sells nothing that costs more.</summary>
    public decimal most;
}
