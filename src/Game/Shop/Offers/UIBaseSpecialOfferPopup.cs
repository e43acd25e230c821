using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A window that shows an offer, and is told which. It goes when something was bought, or when the offer is over.</summary>
public abstract class UIBaseSpecialOfferPopup : UIPopupWindow
{
    bool isOver;

    /// <summary>The one that it shows; null before the first.</summary>
    protected SpecialOffer? Offer { get; private set; }

    /// <summary>To be called before it opens.</summary>
    public void SetData(SpecialOffer offer, SpecialOfferSO look)
    {
        StopRoutines();
        (Offer, isOver) = (offer, false);
        ShowOffer(offer, look);
    }

    /// <summary>Shows what is in it, and how it looks.</summary>
    protected abstract void ShowOffer(SpecialOffer offer, SpecialOfferSO look);

    /// <summary>Its time is over while the player looks at it.</summary>
    protected virtual void End() => CloseWindow();

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var store = IapController.Instance!;
        store.ProductPurchased += OnPurchase;
        WhenDestroyed(() => store.ProductPurchased -= OnPurchase);
    }

    protected override void OnUpdate()
    {
        if (isOver || Offer?.SecondsLeft != 0) return;
        isOver = true;
        End();
    }

    void OnPurchase(IAPProduct product) => CloseWindow();
}
