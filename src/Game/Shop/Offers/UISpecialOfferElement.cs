using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A row for a pack of an offer: its goods, and a button with its price.</summary>
sealed class UISpecialOfferElement : KitRow
{
    const float RowHeight = 170,
        GoodsSide = 98,
        GoodsSideWithTime = 80,
        MaxGoodsWidth = 390,
        GoodsGap = .36f,
        PartsGap = 14,
        PriceWidth = 244,
        CoinSide = 52,
        CoinX = -72,
        CoinY = 9,
        BurstSide = 92;

    static readonly TextStyle oldPrice = Styles.Small with { Size = 33 };

    readonly SpecialOfferMiniPack pack;
    readonly KitSmallButton buy;
    readonly bool showsTime;

    /// <param name="showsTime">Whether the row shows the time left, and disappears when the offer ends. The offer's own window does both itself.</param>
    public UISpecialOfferElement(SpecialOfferMiniPack pack, Action whenBought, bool showsTime = false)
        : base(PopupPanel.ContentWidth, RowHeight)
    {
        (this.pack, this.showsTime, Gap) = (pack, showsTime, PartsGap);
        buy = new(ButtonColour.Green, "", PriceWidth) { Name = pack.HistoryKey, WhenClicked = () => pack.Use(whenBought) };
        float goodsWidth = pack.Percent > 0 ? MaxGoodsWidth - BurstSide - PartsGap : MaxGoodsWidth;
        var time = new Caption("", Styles.Small)
        {
            Active = showsTime && pack.Offer.SecondsLeft != null,
            Components = [new Countdown(() => pack.Offer.SecondsLeft, "Shop.TimeLeft")],
        };
        Children =
        [
            new Column(gap: 4) { Children = [CreateGoodsRow(pack.RewardsList, time.Active ? GoodsSideWithTime : GoodsSide, goodsWidth), time] },
            new Spacer(),
            new Burst($"−{pack.Percent}%", BurstSide) { Active = pack.Percent > 0 },
            new Column(gap: -10) { Children = [buy, CreateOldPriceText(pack)] },
        ];
        buy.Word.SetText(() => pack.IsSoldOut ? Language.Get("Offer.Taken") : pack.PriceText);
        if (pack is not GameSpecialOfferMiniPack { Price: > 0, IsSoldOut: false })
            return;
        buy.Add(new KitIcon("icons/coins", CoinSide) { X = CoinX, Y = CoinY });
        buy.Word.X = CoinSide / 2;
        buy.Word.Width -= CoinSide;
    }

    public static Row CreateGoodsRow(IReadOnlyCollection<Gift> goods, float maxSide, float maxWidth = PopupPanel.ContentWidth)
    {
        float side = Math.Min(maxSide, maxWidth / goods.Count / (1 + GoodsGap));
        var row = new Row { Padding = new(side * .15f, 0) };
        foreach (var gift in goods)
        {
            if (row.Children.Count > 0)
                row.Add(new Label("+", Styles.Gold with { Size = side * .36f }) { Width = side * GoodsGap });
            row.Add(new GoodsIcon(gift.Goods, gift.Count, side));
        }
        return row;
    }

    public static Caption CreateOldPriceText(SpecialOfferMiniPack pack) =>
        new(() => Language.Get("Shop.Instead", pack.OldPriceText), oldPrice) { Active = pack.OldPriceText != "" };

    protected override void OnUpdate()
    {
        Active = !showsTime || pack.Offer.SecondsLeft != 0;
        buy.Interactable = !pack.IsSoldOut && pack.Offer.SecondsLeft != 0;
        buy.IsPayable = pack.IsPayable;
    }
}
