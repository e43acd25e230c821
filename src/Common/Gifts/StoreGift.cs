namespace Hopreel.Common.Gifts;

/// <summary>
/// A gift in a store product or in an offer of the game server. Its settings give the amount of infinite lives in seconds, not in minutes as for any other
/// <see cref="Gift"/>.
/// </summary>
public sealed class StoreGift : Gift
{
    protected override int SecondsPerUnit => Goods == Goods.InfiniteLives ? 1 : base.SecondsPerUnit;
}
