using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Shop.Bank;

/// <summary>An offer that lies in the stall as long as it stands. Its button shows what is in it.</summary>
sealed class OfferRow : StallRow
{
    readonly SpecialOffer offer;

    public OfferRow(SpecialOffer offer)
    {
        this.offer = offer;
        var look = SpecialOfferSO.Of(offer)!;
        Show(new KitIcon(look.icon, PictureSide), offer.Percent,
            new KitSmallButton(ButtonColour.Blue, "Offer.Look", ButtonWidth) { WhenClicked = () => SpecialOffersController.Instance!.ShowSpecialOffer(offer) },
            Words(look.titleTextKey), TimeLeft(() => offer.SecondsLeft));
    }

    protected override void OnUpdate() => Active = offer.SecondsLeft != 0;
}
