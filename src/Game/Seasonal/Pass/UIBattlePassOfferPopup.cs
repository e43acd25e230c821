using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Sells the season's golden ticket. Shows all gifts of the golden side, for how many steps the player gets them at once, and what else the ticket
/// brings.
/// </summary>
public sealed class UIBattlePassOfferPopup : UIBaseSpecialOfferPopup
{
    const float TicketHeight = 290,
        TicketSide = 400,
        LightWidth = 760,
        GoodsSide = 132,
        GoodsGap = 44,
        GoodsHeight = 204,
        GoodsMargin = 24,
        PriceWidth = 460;

    readonly Caption words = PopupPanel.Paragraph();
    readonly Row goods = new(GoodsGap);
    readonly KitButton buy = new(ButtonColour.Green, "", PriceWidth);

    static VintoPassController Pass => VintoPassController.Instance!;

    // When a new season begins, the window closes, because it shows what the ticket of the old season brings.
    protected override void CreateWindow()
    {
        base.CreateWindow();
        var pass = Pass;
        pass.SeasonBegan += CloseWindow;
        WhenDestroyed(() => pass.SeasonBegan -= CloseWindow);
    }

    protected internal override void Layout()
    {
        buy.Clicked += () => Offer!.Packs[0].Use();
        Show(
            new PopupPanel("Pass.Golden")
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
                    buy,
                    new EndsIn(() => Pass.SecondsLeft, "Pass.EndsIn"),
                ],
            }
        );
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        buy.IsPayable = Offer?.Packs[0].IsPayable != false;
    }

    protected override void ShowOffer(SpecialOffer offer, SpecialOfferSO look)
    {
        // With the ticket, the player gets the golden gifts of all completed steps at once. That is the best reason to buy it.
        int ready = Pass.Progress.CompletedSteps;
        words.SetText(() => ready > 0 ? Language.GetPluralized("Pass.Offer.Ready", ready) : Language.Get("Pass.Offer"));
        goods.DestroyChildren();
        foreach (var kind in VintoPassPresetSettings.Current.steps.SelectMany(step => step.paid.gifts).GroupBy(gift => gift.Goods))
            goods.Add(new GoodsIcon(kind.Key, kind.Sum(gift => gift.Count), GoodsSide));
        goods.Arrange();
        goods.Scale = Math.Min(1, (PopupPanel.ContentWidth - 2 * GoodsMargin) / goods.Width);
        buy.Name = offer.Packs[0].HistoryKey;
        buy.Word.SetText(() => offer.Packs[0].PriceText);
    }
}
