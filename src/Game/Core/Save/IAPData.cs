using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Core.Save;

/// <summary>The player's purchases, which the shop changes in place.</summary>
public sealed class IAPData : BaseData
{
    public IAPHistory IAPHistory = new();
}
