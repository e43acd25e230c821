namespace Hopreel.Common.Gifts;

/// <summary>A gift as the store's products and the server's offers list it. They count lives for a time in seconds, all else as settings do.</summary>
public sealed class StoreGift : Gift
{
    protected override int SecondsPerUnit => Goods == Goods.InfiniteLives ? 1 : base.SecondsPerUnit;
}
