using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Tells on the map's notice board of the best offer, as long as there is one. A tap shows it.</summary>
sealed class OfferNotice : Notice
{
    public OfferNotice() : base("icons/offer")
    {
        Active = false;
        Add(new Button { Name = "Notice.Offer", Anchor = Anchor.Fill, WhenClicked = () => Offers.ShowSpecialOffer(Offers.OnMap[0]) });
    }

    static SpecialOffersController Offers => SpecialOffersController.Instance!;

    protected override void OnCreate()
    {
        var offers = Offers;
        offers.Changed += ShowBest;
        WhenDestroyed(() => offers.Changed -= ShowBest);
        ShowBest();
    }

    void ShowBest()
    {
        Active = Offers.OnMap.Count > 0;
        if (!Active) return;
        var look = SpecialOfferSO.Of(Offers.OnMap[0])!;
        Icon.Picture = App.Art.Get(look.icon);
        Words.Say(() => Language.Get("Notice.Offer", Language.Get(look.titleTextKey)));
    }
}
