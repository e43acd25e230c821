using Hopreel.Game.Ads;
using Hopreel.Game.Daily.Wheel;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Slot.View;

/// <summary>Comes when a spin is wanted and no carrot is left: an act brings some, the shop has them for coins, and the wheel may give some.</summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640, PileSide = 250, SideWidth = 350;

    readonly KitButton wheel;
    readonly UISaleBanner sale = new();

    public UIAskAdsPopup() => wheel = new(ButtonColour.Blue, "Turnplate.Title", SideWidth) { WhenClicked = GoToWheel };

    public override void OpenWindow()
    {
        wheel.Active = GameController.Instance!.IsAbove(settings => settings.TurnplateOpenLevel);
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
                PopupPanel.Paragraph("AskAds.Text"),
                UIAdvertisementButton.Big("AskAds.Watch", PlayType.OnOutOfMoves, GiveCarrots),
                new Row(20) { Children = [new KitButton(ButtonColour.Blue, "HUD.Icon.Shop", SideWidth) { WhenClicked = GoToShop }, wheel] },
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

    void GoToWheel()
    {
        CloseWindow();
        UIMainController.Open<UIWheelWindow>();
    }
}
