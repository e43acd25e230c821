using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Gifts;

/// <summary>Gifts, packs of gifts, and the windows that hand them to the player. Other features use them to give rewards.</summary>
public sealed class GiftsFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UIOpenGiftBoxPopup>("OpenGiftBoxPopup"),
            WindowTemplate.Of<UITresureFlyPopup>("TresureFlyPopup"),
            WindowTemplate.Of<UINotEnoughKeysWindow>("NotEnoughKeysWindow"),
        ];

    public override MapIcon[] Icons =>
        [
            new("icons/chest", "HUD.Icon.Chest")
            {
                OpenWindow = () => UIMainController.Open<UINotEnoughKeysWindow>(),
                Importance = Importance.High,
                PrefersLeft = true,
                IsSeldomShown = true,
                ShouldShow = () => UINotEnoughKeysWindow.AffordableOpenings > 0,
                PresentCount = () => UINotEnoughKeysWindow.AffordableOpenings,
            },
        ];

    // Explains the key counter when the player has their first key, because the HUD shows the counter from then on.
    public override TooltipData[] Tooltips =>
        [new BubbleTooltip("Tooltip.Keys", nameof(SoftCurrencyType.Keys), game => game.GetCurrency(SoftCurrencyType.Keys) > 0)];

    public override string[] PreloadedArtFolders => ["characters/giftbox", "characters/chest"];

    public override void Register() =>
        UIReceiveCurrencyPopup.RefillWindows.Supply(Goods.Of(SoftCurrencyType.Keys), () => UIMainController.Open<UINotEnoughKeysWindow>());
}
