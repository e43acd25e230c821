using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Gifts;

/// <summary>What every other feature gives things with: gifts, packs of them, and the boxes they come in.</summary>
public sealed class GiftsFeature : Feature
{
    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIOpenGiftBoxPopup>("OpenGiftBoxPopup"), WindowTemplate.Of<UITresureFlyPopup>("TresureFlyPopup"),
        WindowTemplate.Of<UINotEnoughKeysWindow>("NotEnoughKeysWindow"),
    ];

    // Whoever has enough keys is called to the chest.
    public override MapIcon[] Icons =>
    [
        new("icons/chest", "HUD.Icon.Chest")
        {
            Opens = () => UIMainController.Open<UINotEnoughKeysWindow>(), Importance = Importance.High, OnLeft = true, IsRare = true,
            When = () => UINotEnoughKeysWindow.Openings > 0, Waits = () => UINotEnoughKeysWindow.Openings,
        },
    ];

    // The counter comes with the first key.
    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Keys", nameof(SoftCurrencyType.Keys), game => game.GetCurrency(SoftCurrencyType.Keys) > 0)];

    public override string[] Pictures => ["characters/giftbox", "characters/chest"];

    public override void Register() => UIReceiveCurrencyPopup.Places.Bring(Goods.Of(SoftCurrencyType.Keys), () => UIMainController.Open<UINotEnoughKeysWindow>());
}
