namespace Hopreel.Game.Ads;

/// <summary>Comes when a spin is wanted and no carrot is left: an act brings some.</summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640, PileSide = 250, FilmX = -150;

    protected internal override void Layout()
    {
        var watch = new KitButton(ButtonColour.Orange, "AskAds.Watch", 520) { Height = 180 };
        watch.Word.X = 50;
        watch.Word.Width -= 100;
        watch.Add(new KitIcon("icons/ads", 100) { X = FilmX, Y = 14 });
        watch.AddComponent(new UIAdvertisementButton(PlayType.OnFreeCarrotOnSlotMachine, watch.Word, () =>
        {
            CloseWindow(PopupCallbackType.Accepted);
            FreeCarrots.Give();
        }));
        Show(new PopupPanel("AskAds.Title")
        {
            Children =
            [
                new SceneObject { Width = PileSide, Height = PileSide, Children = [Sparkle.Rays(LightWidth), new KitIcon("icons/carrot-pile-2", PileSide)] },
                PopupPanel.Paragraph("AskAds.Text"),
                watch,
            ],
        });
    }
}
