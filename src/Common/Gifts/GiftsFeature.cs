namespace Hopreel.Common.Gifts;

/// <summary>What every other feature gives things with: gifts, packs of them, and the boxes they come in.</summary>
public sealed class GiftsFeature : Feature
{
    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIOpenGiftBoxPopup>("OpenGiftBoxPopup"), WindowTemplate.Of<UITresureFlyPopup>("TresureFlyPopup"),
        WindowTemplate.Of<UINotEnoughKeysWindow>("NotEnoughKeysWindow"),
    ];

    public override string[] Pictures => ["characters/giftbox", "characters/chest"];

    public override void Register() => UIReceiveCurrencyPopup.Places[Goods.Of(SoftCurrencyType.Keys)] = () => UIMainController.Open<UINotEnoughKeysWindow>();
}
