namespace Hopreel.Common.Gifts;

/// <summary>
/// A gift in a store product or an offer of the game server. Here the written amount of infinite lives is in seconds. All else is as in <see cref="Gift"/>.
/// </summary>
public sealed class StoreGift : Gift
{
    protected override int SecondsPerUnit => Goods == Goods.InfiniteLives ? 1 : base.SecondsPerUnit;
}
