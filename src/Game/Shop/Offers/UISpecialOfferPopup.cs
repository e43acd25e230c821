using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>An offer on its little stage: what is in it, what it costs, and how long it stands. When its time is over, the curtain falls.</summary>
public sealed class UISpecialOfferPopup : UIPopupWindow
{
    const float GoodsSide = 140, GoodsHeight = 206, PriceWidth = 460, CoinSide = 66, CoinX = 70, BurstSide = 124, BurstX = 66;

    /// <summary>Seconds that the closed curtain is seen.</summary>
    const float LastLook = .6f;

    readonly OfferStage stage = new();
    readonly Caption text = PopupPanel.Paragraph();
    readonly Column packs = new(gap: 16);
    readonly Row time;
    PopupPanel panel = null!;
    SpecialOffer? offer;

    public UISpecialOfferPopup() => time = new(gap: 12)
    {
        Children =
        [
            new KitIcon("icons/clock", 54), new Caption("Offer.EndsIn"),
            new Caption("", Styles.Body) { Components = [new Countdown(() => offer?.SecondsLeft)] },
        ],
    };

    public void SetData(SpecialOffer offer, SpecialOfferSO look)
    {
        StopRoutines();
        this.offer = offer;
        (panel.Ribbon.Title.Key, text.Key) = (look.titleTextKey, look.descriptionTextKey);
        (packs.Interactable, time.Active) = (true, offer.SecondsLeft != null);
        stage.Show(look);
        packs.DestroyChildren();
        if (offer.Packs is [var only]) AddOnly(only);
        else foreach (var pack in offer.Packs) packs.Add(new UISpecialOfferElement(pack, CloseWindow));
    }

    public override void OpenWindow()
    {
        base.OpenWindow();
        stage.Open();
    }

    protected internal override void Layout() => Show(panel = new PopupPanel { Gap = 28, Children = [stage, text, packs, time] });

    protected override void CreateWindow()
    {
        base.CreateWindow();
        IapController.Instance!.ProductPurchased += OnPurchase;
    }

    protected override void OnUpdate()
    {
        if (packs.Interactable && offer?.SecondsLeft == 0) Run(End());
    }

    protected override void OnDestroy()
    {
        if (IapController.Instance is { } store) store.ProductPurchased -= OnPurchase;
        base.OnDestroy();
    }

    IEnumerator<Wait> End()
    {
        packs.Interactable = false;
        stage.Close();
        yield return Wait.Seconds(OfferStage.Seconds + LastLook);
        CloseWindow();
    }

    void OnPurchase(IAPProduct product) => CloseWindow();

    void AddOnly(SpecialOfferMiniPack pack)
    {
        var buy = new KitButton(ButtonColour.Green, "", PriceWidth) { Name = pack.HistoryKey, WhenClicked = () => { if (pack.Use()) CloseWindow(); } };
        buy.Word.Say(() => pack.PriceText);
        if (pack is GameSpecialOfferMiniPack { Price: > 0 }) buy.Add(new KitIcon("icons/coins", CoinSide) { Anchor = Anchor.Left, X = CoinX, Y = buy.Word.Y });
        if (pack.Percent > 0) buy.Add(new Burst($"−{pack.Percent}%", BurstSide) { Anchor = Anchor.Right, X = BurstX, Y = buy.Word.Y });
        packs.Add(new KitRow(PopupPanel.ContentWidth, GoodsHeight) { Align = Anchor.Centre, Children = [UISpecialOfferElement.Goods(pack, GoodsSide)] },
            buy, UISpecialOfferElement.OldPrice(pack));
    }
}
