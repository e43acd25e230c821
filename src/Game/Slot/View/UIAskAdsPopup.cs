using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Slot.View;

/// <summary>Comes when a spin is wanted and no carrot is left: an act brings some, the shop has them for coins, and there may be some elsewhere.</summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640, PileSide = 250, SideWidth = 350;

    /// <summary>
    /// Where the player may win some: its name, the level that it opens above, and the way there. The wheel brings it; without it, nothing else is offered.
    /// </summary>
    public static readonly Brought<(string TextKey, Func<GameSettings, int> OpensAbove, Action Opens)?> Elsewhere = new(without: null);

    /// <summary>Shows what comes by itself, and when; it is told how to leave for it. The daily box brings it.</summary>
    public static readonly Brought<Func<Action, SceneObject>?> ComesByItself = new(without: null);

    readonly Caption promise = PopupPanel.Paragraph("AskAds.Text");
    readonly KitButton watch, other;
    readonly Column later = new();
    readonly UISaleBanner sale = new();

    public UIAskAdsPopup()
    {
        watch = UIAdvertisementButton.Big("AskAds.Watch", PlayType.OnOutOfMoves, GiveCarrots);
        other = new(ButtonColour.Blue, Elsewhere.Value?.TextKey ?? "", SideWidth) { WhenClicked = GoElsewhere };
    }

    public override void OpenWindow()
    {
        promise.Active = watch.Active = AdvertisementManager.Instance!.SecondsLeft(PlayType.OnOutOfMoves) != null;
        other.Active = Elsewhere.Value is { } place && GameController.Instance!.IsAbove(place.OpensAbove);
        later.DestroyChildren();
        later.Active = ComesByItself.Value != null;
        if (ComesByItself.Value is { } show) later.Add(show(CloseWindow));
        sale.Show(SpecialOfferLocation.OutOfMove);
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(new PopupPanel("AskAds.Title")
        {
            Children =
            [
                new SceneObject { Width = PileSide, Height = PileSide, Children = [Sparkle.Rays(LightWidth), new KitIcon("icons/carrot-pile-2", PileSide)] },
                promise,
                watch,
                new Row(20) { Children = [new KitButton(ButtonColour.Blue, "HUD.Icon.Shop", SideWidth) { WhenClicked = GoToShop }, other] },
                later,
                sale,
            ],
        });
    }

    void GiveCarrots()
    {
        CloseWindow(PopupCallbackType.Accepted);
        FreeCarrots.Give();
    }

    void GoToShop()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnCurrencyButtonClick(SoftCurrencyType.Carrot);
    }

    void GoElsewhere()
    {
        CloseWindow();
        Elsewhere.Value!.Value.Opens();
    }
}
