namespace Hopreel.Game.Core.State;

/// <summary>The player's purchases, which the shop changes in place.</summary>
public sealed class IAPData : BaseData
{
    public IAPHistory IAPHistory = new();
}
