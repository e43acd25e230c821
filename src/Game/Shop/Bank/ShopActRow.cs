using Hopreel.Common.Gifts;
using Hopreel.Game.Ads;

namespace Hopreel.Game.Shop.Bank;

/// <summary>For who has no coins: an act of the fair brings a small gift.</summary>
sealed class ShopActRow : StallRow
{
    public ShopActRow()
    {
        Active = AdvertisementManager.Instance!.SecondsLeft(PlayType.OnBankShop) != null;
        var watch = new KitSmallButton(ButtonColour.Orange, "AskAds.Watch", ButtonWidth);
        watch.AddComponent(new UIAdvertisementButton(PlayType.OnBankShop, watch.Word, () => UIOpenGiftBoxPopup.Give(GiftPack.Of("AdsGifts"))));
        Show(new KitIcon("icons/ads", PictureSide), percent: 0, watch, Words("Shop.Act"));
    }
}
