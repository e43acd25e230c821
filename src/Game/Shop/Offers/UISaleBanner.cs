using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>The best offer for a place, in the window that opens there. Whoever buys it needs the window no more.</summary>
public sealed class UISaleBanner() : Column(gap: 16)
{
    /// <summary>To be called as the window opens. Without an offer nothing is seen.</summary>
    public void Show(SpecialOfferLocation location)
    {
        DestroyChildren();
        var offer = SpecialOffersController.Instance!.GetOffers(location).FirstOrDefault(offer => offer.IsPayable);
        Active = offer != null;
        foreach (var pack in offer?.Packs ?? []) Add(new UISpecialOfferElement(pack, CloseWindow));
    }

    protected override void OnEnable() => IapController.Instance!.ProductPurchased += OnPurchase;

    protected override void OnDisable()
    {
        if (IapController.Instance is { } store) store.ProductPurchased -= OnPurchase;
    }

    void OnPurchase(IAPProduct product) => CloseWindow();

    void CloseWindow() => GetAbove<UIBaseWindow>()!.CloseWindow();
}
