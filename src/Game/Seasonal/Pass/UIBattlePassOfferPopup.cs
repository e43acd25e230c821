using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Sells the season's golden ticket. Shows all gifts that the ticket unlocks, how many completed steps give theirs at once, and the ticket's other
/// benefits.
/// </summary>
public sealed class UIBattlePassOfferPopup : UIBaseSpecialOfferPopup
{
    const float TicketHeight = 290,
        TicketSide = 400,
        LightWidth = 760,
        GoodsSide = 132,
        GoodsGap = 44,
        GoodsHeight = 204,
        GoodsMargin = 24;

    readonly Caption words = PopupPanel.Paragraph();
    readonly Row goods = new(GoodsGap);
    readonly Column price = new();
    PopupPanel panel = null!;

    static VintoPassController Pass => VintoPassController.Instance;

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var pass = Pass;
        pass.SeasonBegan += EndSale;
        WhenDestroyed(() => pass.SeasonBegan -= EndSale);
    }

    protected internal override void Layout()
    {
        Show(
            panel = new PopupPanel
            {
                Gap = 26,
                Children =
                [
                    new SceneObject("Ticket")
                    {
                        Width = PopupPanel.ContentWidth,
                        Height = TicketHeight,
                        Children = [Sparkle.Rays(LightWidth), new GoldenTicket(TicketSide)],
                    },
                    words,
                    new KitRow(PopupPanel.ContentWidth, GoodsHeight) { Align = Anchor.Centre, Children = [goods] },
                    new Caption(() => Language.Get("event.Pass.receive_2", ResourceManager.GetGameSettings().MaxHeartPayed), Styles.Small with { Size = 34 }),
                    price,
                    new EndsIn(() => Pass.SecondsLeft, "Pass.EndsIn"),
                ],
            }
        );
    }

    // Closes the window when a new season begins, because the window offers the ticket of the old season. Also closes the payment window in front of it, even
    // while a payment is being stamped. The player would pay the full price, but get only the golden gifts of the steps completed in the old season.
    void EndSale()
    {
        if (IsWindowVisible())
            UIMainController.Window<UIStoreSheet>().CloseWindow(PopupCallbackType.Denied);
        CloseWindow();
    }

    protected override void ShowOffer(SpecialOffer offer, SpecialOfferSO look)
    {
        panel.Ribbon.Title.Key = look.titleTextKey;
        // Tells the player how many completed steps give their golden gifts at once, because that is the best reason to buy the ticket.
        int ready = Pass.Progress.CompletedSteps;
        words.SetText(() =>
            look.descriptionTextKey != "" ? Language.Get(look.descriptionTextKey)
            : ready > 0 ? Language.GetPluralized("Pass.Offer.Ready", ready)
            : Language.Get("Pass.Offer")
        );
        goods.DestroyChildren();
        foreach (var kind in VintoPassPresetSettings.Current.steps.SelectMany(step => step.paid.gifts).GroupBy(gift => gift.Goods))
            goods.Add(new GoodsIcon(kind.Key, kind.Sum(gift => gift.Count), GoodsSide));
        goods.Arrange();
        goods.Scale = Math.Min(1, (PopupPanel.ContentWidth - 2 * GoodsMargin) / goods.Width);
        price.DestroyChildren();
        price.Add(new SinglePackView(offer.Packs[0], CloseWindow, showsGoods: false));
    }
}
