namespace Hopreel.Phone;

/// <summary>What comes into the purse that the fair's own store lets players pay from, in dollars, or as many euros.</summary>
public sealed class PocketMoney
{
    /// <summary>What a newcomer finds there.</summary>
    public decimal first;

    /// <summary>So much more with every day that goes by.</summary>
    public decimal aDay;

    /// <summary>It holds no more, and the store sells nothing that costs more.</summary>
    public decimal most;
}
