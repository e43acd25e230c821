namespace Hopreel.Game.Shop.Store;

/// <summary>The player's purchases, which the shop changes in place.</summary>
public sealed class IAPData : BaseData
{
    public IAPHistory IAPHistory = new();
}
