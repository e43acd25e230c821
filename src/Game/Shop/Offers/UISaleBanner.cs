using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Shows the best offer for a place as a part of another window, and closes that window after a purchase.</summary>
public sealed class UISaleBanner() : Column(gap: 16)
{
    /// <summary>Shows the best offer that the player can pay for, or nothing if there is none. Call this when the window opens.</summary>
    public void Show(SpecialOfferLocation location)
    {
        DestroyChildren();
        var offer = SpecialOffersController.Instance.GetOffers(location).FirstOrDefault(offer => offer.IsPayable);
        Active = offer != null;
        foreach (var pack in offer?.Packs ?? [])
            Add(new UISpecialOfferElement(pack, CloseWindow, isInOtherWindow: true));
    }

    protected override void OnEnable() => IapController.Instance.ProductPurchased += OnPurchase;

    protected override void OnDisable()
    {
        if (IapController.Instance is { } store)
            store.ProductPurchased -= OnPurchase;
    }

    void OnPurchase(IAPProduct product) => CloseWindow();

    void CloseWindow() => GetInParents<UIBaseWindow>()!.CloseWindow();
}
