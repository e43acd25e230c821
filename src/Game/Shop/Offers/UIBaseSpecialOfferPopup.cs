using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Base of all windows that show an offer. The window closes when the offer ends, and after a purchase for money.</summary>
public abstract class UIBaseSpecialOfferPopup : UIPopupWindow
{
    bool isOver;

    /// <summary>The offer that the window shows. Null until the window has shown one.</summary>
    protected SpecialOffer? Offer { get; private set; }

    /// <summary>Sets the offer to show. Call this before the window opens.</summary>
    public void SetData(SpecialOffer offer, SpecialOfferSO look)
    {
        StopRoutines();
        (Offer, isOver) = (offer, false);
        ShowOffer(offer, look);
    }

    /// <summary>Shows what the offer sells, in the look from the settings.</summary>
    protected abstract void ShowOffer(SpecialOffer offer, SpecialOfferSO look);

    /// <summary>Called when the offer ends while the window is open.</summary>
    protected virtual void End() => CloseWindow();

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var store = IapController.Instance;
        store.ProductPurchased += OnPurchase;
        WhenDestroyed(() => store.ProductPurchased -= OnPurchase);
    }

    protected override void OnUpdate()
    {
        if (isOver || Offer?.SecondsLeft != 0)
            return;
        isOver = true;
        End();
    }

    // Leaves an offer for coins open, because the player may have bought the coins for it.
    void OnPurchase(IAPProduct product)
    {
        if (Offer?.Packs is not [GameSpecialOfferMiniPack])
            CloseWindow();
    }
}
