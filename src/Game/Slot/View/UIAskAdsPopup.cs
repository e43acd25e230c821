using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// Opens when a spin should start and the player has no carrots left. Offers ways to get some: for
/// watching an act (a short show in place of an ad), from the shop for coins, or in another feature.
/// </summary>
public sealed class UIAskAdsPopup : UIPopupWindow
{
    const float LightWidth = 640,
        PileSide = 250,
        SideWidth = 350;

    /// <summary>
    /// Another place where the player can win carrots: the text key of its name, the level above which it
    /// is unlocked, and a function that opens it. Set by the wheel feature. Null without that feature.
    /// </summary>
    public static readonly Supplied<(string TextKey, Func<GameSettings, int> OpensAbove, Action Opens)?> OtherCarrotSource = new(fallback: null);

    /// <summary>
    /// Creates a row about the next free gift and when it comes. Returns null if the player gets no such gifts yet. The argument
    /// of the function closes this window. Set by the feature for daily boxes; without that feature, there is never a row.
    /// </summary>
    public static readonly Supplied<Func<Action, SceneObject?>> CreateNextGiftRow = new(fallback: _ => null);

    readonly Caption watchText = PopupPanel.Paragraph("AskAds.Text");
    readonly KitButton watch,
        otherSource;
    readonly Column nextGift = new();
    readonly UISaleBanner sale = new();

    public UIAskAdsPopup()
    {
        watch = UIAdvertisementButton.CreateLarge("AskAds.Watch", PlayType.OnOutOfMoves, GiveCarrots);
        otherSource = new(ButtonColour.Blue, OtherCarrotSource.Value?.TextKey ?? "", SideWidth) { WhenClicked = OpenOtherSource };
    }

    public override void OpenWindow()
    {
        watchText.Active = watch.Active = AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnOutOfMoves) != null;
        otherSource.Active = OtherCarrotSource.Value is { } place && GameController.Instance.IsFeatureOpen(place.OpensAbove);
        nextGift.DestroyChildren();
        var row = CreateNextGiftRow.Value(CloseWindow);
        nextGift.Active = row != null;
        if (row != null)
            nextGift.Add(row);
        sale.Show(SpecialOfferLocation.OutOfMove);
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(
            new PopupPanel("AskAds.Title")
            {
                Children =
                [
                    new SceneObject
                    {
                        Width = PileSide,
                        Height = PileSide,
                        Children = [Sparkle.Rays(LightWidth), new KitIcon("icons/carrot-pile-2", PileSide)],
                    },
                    watchText,
                    watch,
                    new Row(20) { Children = [new KitButton(ButtonColour.Blue, "HUD.Icon.Shop", SideWidth) { WhenClicked = GoToShop }, otherSource] },
                    nextGift,
                    sale,
                ],
            }
        );
    }

    // Reports the closing like the Escape key does, because it counts as a break.
    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Denied);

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

    void OpenOtherSource()
    {
        CloseWindow();
        OtherCarrotSource.Value!.Value.Opens();
    }
}
