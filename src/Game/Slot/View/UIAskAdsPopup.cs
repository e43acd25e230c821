using Hopreel.Game.Ads;
using Hopreel.Game.Rewards.Wheel;

namespace Hopreel.Game.Slot.View;

/// <summary>Comes when a spin is wanted and no carrot is left: an act brings some, and the wheel may for coins.</summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640, PileSide = 250;

    readonly KitButton wheel;

    public UIAskAdsPopup() => wheel = new(ButtonColour.Blue, "Turnplate.Title", 520) { WhenClicked = GoToWheel };

    public override void OpenWindow()
    {
        wheel.Active = GameController.Instance!.IsAbove(settings => settings.TurnplateOpenLevel);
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
                UIAdvertisementButton.Big("AskAds.Watch", PlayType.OnFreeCarrotOnSlotMachine, GiveCarrots),
                wheel,
            ],
        });
    }

    void GiveCarrots()
    {
        CloseWindow(PopupCallbackType.Accepted);
        FreeCarrots.Give();
    }

    void GoToWheel()
    {
        CloseWindow();
        UIMainController.Open<UITurnplateWindow>();
    }
}
