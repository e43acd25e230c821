/*
 * Builds the popup around a single act button and hands that button GiveCarrots as its callback,
 * so opening the window gives nothing by itself.
 */
namespace Hopreel.Game.Ads;

/// <summary>Comes when a spin is wanted and no carrot is left: an act brings some.</summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640, PileSide = 250;

    protected internal override void Layout()
    {
        Show(new PopupPanel("AskAds.Title")
        {
            Children =
            [
                new SceneObject { Width = PileSide, Height = PileSide, Children = [Sparkle.Rays(LightWidth), new KitIcon("icons/carrot-pile-2", PileSide)] },
                PopupPanel.Paragraph("AskAds.Text"),
                UIAdvertisementButton.Big("AskAds.Watch", PlayType.OnFreeCarrotOnSlotMachine, GiveCarrots),
            ],
        });
    }

    /// <summary>
    /// Closes the window as accepted before the carrots are given, so the popup is told to close
    /// first.
    /// </summary>
    void GiveCarrots()
    {
        CloseWindow(PopupCallbackType.Accepted);
        FreeCarrots.Give();
    }
}
