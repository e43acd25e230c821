using Hopreel.Game.Ads;
using Hopreel.Game.Gifts;

namespace Hopreel.Game.Shop.Bank;

/// <summary>For who has no coins: an act of the fair brings a small gift.</summary>
sealed class ShopActRow : KitRow
{
    public ShopActRow() : base(PopupPanel.ContentWidth, ShopItemRow.RowHeight)
    {
        var watch = new KitSmallButton(ButtonColour.Orange, "AskAds.Watch", ShopItemRow.PriceWidth);
        watch.AddComponent(new UIAdvertisementButton(PlayType.OnBankShop, watch.Word, () => UIOpenGiftBoxPopup.Give(GiftPack.Of("AdsGifts"))));
        Gap = ShopItemRow.PartsGap;
        Children =
        [
            new KitIcon("icons/ads", ShopItemRow.PictureSide),
            new Caption("Shop.Act") { Width = ShopItemRow.NameWidth, Wrap = true, Align = Anchor.Left },
            new Space(),
            watch,
        ];
    }
}
