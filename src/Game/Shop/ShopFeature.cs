using Hopreel.Game.Shop.Store;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Shop;

/// <summary>What can be bought.</summary>
public sealed class ShopFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<IAPData>("iapData")];

    public override MapIcon[] Icons => [new("icons/shop", "HUD.Icon.Shop")];
}
