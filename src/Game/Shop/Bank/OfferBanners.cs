using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Shows the banners of several offers in one place of the shop, one after another.</summary>
sealed class OfferBanners : SceneObject
{
    const float SecondsPerBanner = 5,
        DotsY = 13;

    readonly PagedView pages;

    public OfferBanners(IEnumerable<SpecialOffer> offers)
    {
        pages = new()
        {
            Anchor = Anchor.Fill,
            AutoTurnSeconds = SecondsPerBanner,
            Children = [.. offers.Select(offer => new OfferBanner(offer))],
        };
        Size = pages.Children[0].Size;
        Add(pages, new KitDots(pages) { Anchor = Anchor.Bottom, Y = DotsY });
    }

    // Hides the banners when the last offer has ended.
    protected override void OnUpdate() => Active = pages.PageCount > 0;
}
