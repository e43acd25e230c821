namespace Hopreel.Game.Shop.Offers;

/// <summary>Shows a pack of an offer: its goods and, below them, a large button with its price.</summary>
public sealed class SinglePackView : Column
{
    const float GoodsSide = 140,
        GoodsHeight = 206,
        PriceWidth = 460,
        CoinSide = 66,
        CoinX = 70,
        BurstSide = 124,
        BurstX = 66;

    readonly SpecialOfferMiniPack pack;
    readonly KitButton buy;

    /// <param name="whenBought">Called when the player has bought the pack for coins.</param>
    /// <param name="showsGoods">False if the window shows the goods itself.</param>
    public SinglePackView(SpecialOfferMiniPack pack, Action whenBought, bool showsGoods = true)
        : base(gap: 16)
    {
        this.pack = pack;
        buy = new(ButtonColour.Green, "", PriceWidth) { Name = pack.HistoryKey, WhenClicked = () => pack.Use(whenBought) };
        buy.Word.SetText(() => pack.PriceText);
        if (pack is GameSpecialOfferMiniPack { Price: > 0 })
            buy.Add(
                new KitIcon("icons/coins", CoinSide)
                {
                    Anchor = Anchor.Left,
                    X = CoinX,
                    Y = buy.Word.Y,
                }
            );
        if (pack.Percent > 0)
            buy.Add(
                new Burst($"−{pack.Percent}%", BurstSide)
                {
                    Anchor = Anchor.Right,
                    X = BurstX,
                    Y = buy.Word.Y,
                }
            );
        Add(
            new KitRow(PopupPanel.ContentWidth, GoodsHeight)
            {
                Active = showsGoods,
                Align = Anchor.Centre,
                Children = [UISpecialOfferElement.CreateGoodsRow(pack.RewardsList, GoodsSide)],
            },
            buy,
            UISpecialOfferElement.CreateOldPriceText(pack)
        );
    }

    protected override void OnUpdate() => buy.IsPayable = pack.IsPayable;
}
