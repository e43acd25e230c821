using Hopreel.Phone;

namespace Hopreel.Common.Core.State;

/// <summary>The player's purchases, which the shop changes in place.</summary>
public sealed class IAPData : BaseData
{
    public IAPHistory IAPHistory = new();

    /// <summary>The store's names of all purchases whose goods the player has got.</summary>
    public List<string> transactions = [];

    /// <summary>The latest of them, which the game server may not know yet.</summary>
    public List<StorePurchase> latest = [];
}
