namespace Hopreel.Common.Gifts;

/// <summary>A gift in a store product or an offer of the game server. These give infinite lives in seconds, and all else like <see cref="Gift"/>.</summary>
public sealed class StoreGift : Gift
{
    protected override int SecondsPerUnit => Goods == Goods.InfiniteLives ? 1 : base.SecondsPerUnit;
}
