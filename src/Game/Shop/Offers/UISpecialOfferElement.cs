/*
 * Lays out one pack of an offer as a row with its goods, a discount star, a price button and the
 * old price. The constructor fixes the layout from the pack's state at that moment, while OnUpdate
 * keeps the button and the row's visibility in step with purchases, the player's means and the
 * offer's end. CreateGoodsRow sizes the pictures to fit the width that the other parts leave.
 */
using Hopreel.Common.Gifts;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A row for a pack of an offer: its goods, and a button with its price.</summary>
sealed class UISpecialOfferElement : KitRow
{
    /// <summary>
    /// GoodsGap and GoodsMargin are fractions of a picture's side, so they shrink together with the
    /// pictures.
    /// </summary>
    const float RowHeight = 170,
        GoodsSide = 98,
        GoodsSideWithWords = 80,
        MaxGoodsWidth = 390,
        GoodsGap = .46f,
        GoodsMargin = .15f,
        PartsGap = 14,
        PriceWidth = 244,
        CoinSide = 52,
        CoinX = -72,
        CoinY = 9,
        BurstSide = 92;

    static readonly TextStyle oldPrice = Styles.Small with { Size = 33 };

    readonly SpecialOfferMiniPack pack;
    readonly KitSmallButton buy;
    readonly bool isInOtherWindow;

    /// <param name="isInOtherWindow">
    /// Whether the row is not in the offer's own window. It then also shows the time left, or that the pack is the bear's favourite, and disappears when the
    /// offer ends.
    /// </param>
    public UISpecialOfferElement(SpecialOfferMiniPack pack, Action whenBought, bool isInOtherWindow = false)
        : base(PopupPanel.ContentWidth, RowHeight)
    {
        (this.pack, this.isInOtherWindow, Gap) = (pack, isInOtherWindow, PartsGap);
        buy = new(ButtonColour.Green, "", PriceWidth) { Name = pack.HistoryKey, WhenClicked = () => pack.Use(whenBought) };
        // The star and the gap beside it take 92 + 14, which leaves 284 of the 390 for the goods.
        float goodsWidth = pack.Percent > 0 ? MaxGoodsWidth - BurstSide - PartsGap : MaxGoodsWidth;
        bool isFavourite = pack.HistoryKey == StoreProductsData.Current.bearsFavourite && pack.IsPayable;
        var words = new Caption(isFavourite ? "Shop.Favourite" : "", Styles.Small)
        {
            Active = isInOtherWindow && (isFavourite || pack.Offer.SecondsLeft != null),
            Components = [new Countdown(() => pack.Offer.SecondsLeft, "Shop.TimeLeft")],
        };
        Children =
        [
            new Column(gap: 4)
            {
                Align = Anchor.Left,
                Children = [CreateGoodsRow(pack.RewardsList, words.Active ? GoodsSideWithWords : GoodsSide, goodsWidth), words],
            },
            new Spacer(),
            new Burst($"−{pack.Percent}%", BurstSide) { Active = pack.Percent > 0 },
            new Column(gap: -10) { Children = [buy, CreateOldPriceText(pack)] },
        ];
        // Passed as a function, because the price may arrive from the store, or the pack sell out,
        // after the row is built.
        buy.Word.SetText(() => pack.IsSoldOut ? Language.Get("Offer.Taken") : pack.PriceText);
        if (pack is not GameSpecialOfferMiniPack { Price: > 0, IsSoldOut: false })
            return;
        // Only unsold packs with a coin price above 0 get the coin. Moving the word right by 26
        // and narrowing it by 52 clears room on its left while its right edge stays put.
        buy.Add(new KitIcon("icons/coins", CoinSide) { X = CoinX, Y = CoinY });
        buy.Word.X = CoinSide / 2;
        buy.Word.Width -= CoinSide;
    }

    public static Row CreateGoodsRow(IReadOnlyCollection<Gift> goods, float maxSide, float maxWidth = PopupPanel.ContentWidth)
    {
        // The divisor is the row's width in picture sides: the pictures, the gaps between them and
        // both margins. Three goods in 390 give 390 / (3 + .92 + .3), about 92; two would give
        // 141, so maxSide limits them. There must be at least one gift, or the divisor is
        // negative.
        float side = Math.Min(maxSide, maxWidth / (goods.Count + (goods.Count - 1) * GoodsGap + 2 * GoodsMargin));
        var row = new Row { Padding = new(side * GoodsMargin, 0) };
        foreach (var gift in goods)
        {
            // The plus stands a little higher than the middle, because the amounts on both sides are wider than the pictures.
            if (row.Children.Count > 0)
                row.Add(
                    new SceneObject
                    {
                        Size = new(side * GoodsGap, side),
                        Children = [new Label("+", Styles.Gold with { Size = side * .36f }) { Y = side * .14f }],
                    }
                );
            row.Add(new GoodsIcon(gift.Goods, gift.Count, side));
        }
        return row;
    }

    public static Caption CreateOldPriceText(SpecialOfferMiniPack pack) =>
        new(() => Language.Get("Shop.Instead", pack.OldPriceText), oldPrice) { Active = pack.OldPriceText != "" };

    protected override void OnUpdate()
    {
        // SecondsLeft is null for an offer without an end, and null != 0 is true, so such a row
        // stays visible.
        Active = !isInOtherWindow || pack.Offer.SecondsLeft != 0;
        // Lack of money does not disable the button; it is only passed on through IsPayable.
        buy.Interactable = !pack.IsSoldOut && pack.Offer.SecondsLeft != 0;
        buy.IsPayable = pack.IsPayable;
    }
}
