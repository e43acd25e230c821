using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Shop.Bank;

/// <summary>An offer that lies in the stall as long as it stands. Its button shows what is in it.</summary>
sealed class OfferRow : KitRow
{
    readonly SpecialOffer offer;

    public OfferRow(SpecialOffer offer) : base(PopupPanel.ContentWidth, ShopItemRow.RowHeight)
    {
        (this.offer, Gap) = (offer, ShopItemRow.PartsGap);
        var look = SpecialOfferSO.Of(offer)!;
        var picture = new KitIcon(look.icon, ShopItemRow.PictureSide);
        if (offer.Percent > 0) picture.Add(new Burst($"−{offer.Percent}%", 84) { Anchor = Anchor.TopLeft, X = 8, Y = -16 });
        var words = new Column(2)
        {
            Width = ShopItemRow.NameWidth, Align = Anchor.Left,
            Children = [new Caption(look.titleTextKey) { Width = ShopItemRow.NameWidth, Wrap = true, Align = Anchor.Left }],
        };
        if (offer.SecondsLeft != null) words.Add(new Caption("", Styles.Small) { Components = [new Countdown(() => offer.SecondsLeft)] });
        Children =
        [
            picture, words, new Space(),
            new KitSmallButton(ButtonColour.Blue, "Offer.Look", ShopItemRow.PriceWidth) { WhenClicked = () => SpecialOffersController.Instance!.ShowSpecialOffer(offer) },
        ];
    }

    protected override void OnUpdate() => Active = offer.SecondsLeft != 0;
}
